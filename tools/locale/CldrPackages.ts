import { execFileSync } from 'node:child_process';
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

/** The packages clash in their peer versions and the registry lacks some newer ones. */
const versions: Record<string, string> = {
  'cldr-core': '48.2.0',
  'cldr-bcp47': '48.2.0',
  'cldr-dates-full': '48.2.0',
  'cldr-localenames-full': '48.2.0',
  'cldr-numbers-full': '48.2.0',
  'cldr-units-full': '48.2.0',
  'cldr-cal-islamic-full': '48.2.0',
  'cldr-cal-persian-full': '46.1.0',
  'cldr-cal-buddhist-full': '39.0.0',
  'cldr-cal-japanese-full': '39.0.0',
};

/** Reads the CLDR packages, which are installed into a folder of their own. */
export class CldrPackages {
  readonly folder: string;

  constructor(folder: string) {
    this.folder = folder;
  }

  install(): void {
    mkdirSync(this.folder, { recursive: true });
    writeFileSync(join(this.folder, 'package.json'), '{ "private": true }');
    const packages = Object.entries(versions).map(([name, version]) => `${name}@${version}`);
    const options = ['--legacy-peer-deps', '--ignore-scripts', '--no-audit', '--no-fund'];
    execFileSync('npm', ['install', ...options, ...packages], { cwd: this.folder });
  }

  /** Data that no locale owns, as "supplemental/plurals" of cldr-core. */
  shared(name: string, packageName = 'cldr-core'): any {
    return this.json(packageName, `${name}.json`);
  }

  /** A file of one locale, as ("cldr-numbers-full", "de", "currencies"). */
  ofLocale(packageName: string, locale: string, file: string): any {
    return this.json(packageName, 'main', locale, `${file}.json`).main[locale];
  }

  licence(): string {
    return readFileSync(join(this.folder, 'node_modules/cldr-core/LICENSE'), 'utf8');
  }

  private json(...path: string[]): any {
    return JSON.parse(readFileSync(join(this.folder, 'node_modules', ...path), 'utf8'));
  }
}
