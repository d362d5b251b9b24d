/** Finds the browser of the tests, and installs it where the system's packages can be had. */
import { spawnSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';

const NAMES = ['chromium', 'chromium-browser', 'google-chrome'];

/** The program that the variable CHROMIUM names, else the first on the PATH. */
export function findChromium(): string | undefined {
  const { CHROMIUM, PATH = '' } = process.env;
  const onPath = NAMES.flatMap((name) => PATH.split(delimiter).map((folder) => join(folder, name)));
  return (CHROMIUM ? [CHROMIUM] : onPath).find((file) => existsSync(file));
}

/** Throws with advice where there is none and none can be installed. */
export function provideChromium(): string {
  if (!findChromium() && !process.env.CHROMIUM) {
    aptGet('update');
    aptGet('install', '--yes', '--no-install-recommends', 'chromium', 'fonts-liberation');
  }

  const file = findChromium();
  if (!file) {
    throw new Error(
      'The browser tests need Chromium. Install it, or set CHROMIUM to the path of its program.',
    );
  }
  return file;
}

/** Never asks for a password. Whether it has worked shows in what is installed afterwards. */
function aptGet(...args: string[]): void {
  const asRoot = process.getuid?.() === 0 ? [] : ['sudo', '--non-interactive'];
  const apt = ['env', 'DEBIAN_FRONTEND=noninteractive', 'apt-get', '-o', 'DPkg::Lock::Timeout=300'];
  const [program, ...rest] = [...asRoot, ...apt, '-qq', ...args];
  spawnSync(program, rest, { stdio: 'inherit' });
}
