/** The licences of all that the built files contain beside our own code, in one text. */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';

interface Lock {
  packages: Record<string, { version: string; license?: string; dev?: true; optional?: true }>;
}

const root = join(import.meta.dirname, '..');

/** Data that others have made, by the file with its licence. */
const DATA = {
  'Unicode CLDR': 'src/kaw/ui/core/cldr/LICENSE.txt',
  'Bootstrap Icons': 'src/kaw/ui/core/themes/base/fonts/LICENSE.txt',
};

/** Packages for development alone are not shipped. */
export function licences(): string {
  const { packages }: Lock = JSON.parse(read('package-lock.json'));
  const ofPackages = Object.entries(packages)
    .filter(([folder, { dev }]) => folder && !dev)
    .map(([folder, { version, license = '' }]): [string, string] => [
      `${folder.replace(/^.*node_modules\//, '')} ${version}`,
      findLicence(folder) ?? license,
    ]);
  const ofData = Object.entries(DATA).map(([name, file]): [string, string] => [name, read(file)]);

  return [...ofPackages, ...ofData]
    .map(([name, text]) => `${name}\n${'='.repeat(name.length)}\n\n${text.trim()}\n`)
    .join('\n\n');
}

function findLicence(folder: string): string | undefined {
  const file = readdirSync(join(root, folder)).find((name) => /^(licen[cs]e|copying)/i.test(name));
  return file && read(join(folder, file));
}

function read(file: string): string {
  return readFileSync(join(root, file), 'utf8');
}
