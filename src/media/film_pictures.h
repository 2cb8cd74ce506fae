#pragma once
#include <windows.h>
#include <vfw.h>

#include <memory>

#include "kits/imaging/dib.h"
#include "media/film_file.h"

struct CloseDecompressor {
    void operator()(HIC decompressor) const { ICClose(decompressor); }
};
using UniqueDecompressor = std::unique_ptr<std::remove_pointer_t<HIC>, CloseDecompressor>;

// Decodes the pictures of a stream, in any order.
class FilmPictures {
public:
    FilmPictures(std::shared_ptr<const FilmFile> film, const FilmStream& stream);
    Dib picture(size_t number);  // none when it cannot be decoded

private:
    bool decode(const FilmPortion& portion);

    std::shared_ptr<const FilmFile> film_;
    const FilmStream& stream_;
    UniqueDecompressor decompressor_;  // of compressed pictures
    Bytes stored_format_, format_;     // in the file, decoded
    Bytes rows_;                       // of the picture before `next_`
    bool has_picture_ = false;
    size_t next_ = 0;
};
