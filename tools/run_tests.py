#!/usr/bin/python3
"""run_tests.py PROGRAM.exe [PART PARTS]: runs the tests of a test program in one process, or only those of a part.

Where a test crashes or hangs, those after it run in a new process. What failed gets a second try, each test in a process
of its own: Wine itself crashes in one of some thousand tests, in its printer driver or at the end of threads. What then
passes is named, and tools/test.sh names it again at the end."""
import os
import re
import signal
import subprocess
import sys

WINERUN = os.path.join(os.path.dirname(os.path.abspath(__file__)), 'winerun')
PATIENCE = 120 * int(os.environ.get('SLOWNESS', 1))  # seconds for one test


def run(program, **choice):
    """Gives the tests that passed, what each of the others wrote, and whether the process came to its end."""
    passed, failed, running, ended, output = [], {}, None, False, []
    process = subprocess.Popen([WINERUN, program], env=dict(os.environ, **choice), encoding='cp1252', errors='replace',
                               stdout=subprocess.PIPE, stderr=subprocess.STDOUT, start_new_session=True)

    def give_up(*_):
        output.append(f'{running} takes longer than {PATIENCE} seconds\n')
        os.killpg(process.pid, signal.SIGKILL)
    signal.signal(signal.SIGALRM, give_up)
    try:
        for line in process.stdout:
            event = re.search(r'\[ +(RUN|OK|SKIPPED|FAILED) +\] ([^ ,\n]+)', line)
            if event and event[1] == 'RUN':
                running, output = event[2], []
                signal.alarm(PATIENCE)
            output.append(line)
            if event and event[2] == running and event[1] != 'RUN':
                if event[1] == 'FAILED':
                    failed[running] = ''.join(output)
                else:
                    passed.append(running)
                running = None
            ended = ended or re.search(r'^\[=+\] .* ran\.', line)
    except KeyboardInterrupt:
        os.killpg(process.pid, signal.SIGKILL)
        raise
    signal.alarm(0)
    code = process.wait()
    if not running and not failed and (code or not ended):  # it crashed while it ended, or between two tests
        if not passed:
            sys.exit(f'{program} does not start ({code}):\n' + ''.join(output))
        running = passed.pop()
    if running:
        failed[running] = ''.join(output) + f'{running} ended its process ({code})\n'
    return passed, failed, ended


def all_tests(program):
    listed = subprocess.run([WINERUN, program, '--gtest_list_tests'], stdout=subprocess.PIPE, encoding='cp1252')
    suite, tests = '', []
    for line in listed.stdout.splitlines():
        name = line.split('#')[0].strip()
        if not line.startswith(' '):
            suite = name
        elif 'DISABLED_' not in suite + name:
            tests.append(suite + name)
    return tests


def main(program, part=1, parts=1):
    part, parts = int(part) - 1, int(parts)
    passed, failed, ended = run(program, GTEST_TOTAL_SHARDS=str(parts), GTEST_SHARD_INDEX=str(part))
    if not ended:
        ours = all_tests(program)[part::parts]
        while left := [test for test in ours if test not in passed and test not in failed]:
            more_passed, more_failed, _ = run(program, GTEST_FILTER=':'.join(left))
            passed += more_passed
            failed |= more_failed

    for test, output in list(failed.items()):
        print(output)
        if not run(program, GTEST_FILTER=test)[1]:
            print(f'SECOND TRY {test}')
            passed.append(test)
            del failed[test]
    for test in failed:
        print(f'FAILED {test}')
    print(f'{len(passed)} passed, {len(failed)} failed')
    return bool(failed)


if __name__ == '__main__':
    sys.exit(main(*sys.argv[1:]))
