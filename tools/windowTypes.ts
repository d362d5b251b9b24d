import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { dirname, join } from 'node:path';
import { createPlatform } from '../platform/index.ts';
import { bundleBootUnit } from './bootUnits.ts';

const comment = String.raw`(?:^ *\/\*\*(?:(?!\*\/)[\s\S])*\*\/\n)?`;

/** A global name with the comment before it, in one line or up to the brace that closes it. */
const globalName = new RegExp(
  String.raw`${comment}^declare (?:var|const|function|namespace) (\w+)(?:.*;|.*\{\n[\s\S]*?^\};?)\n`,
  'gm',
);

/** The interfaces that say what `window` has. */
const windowInterface =
  /^interface (?:Window|WindowOrWorkerGlobalScope|AnimationFrameProvider)\b[\s\S]*?^\}/gm;
const member = new RegExp(String.raw`${comment}^ +(?:readonly |get |set )?(\w+)[(:<].*\n`, 'gm');

/**
 * The compiler's declarations of a browser's window, without the names that the native app lacks.
 * src/ is checked against them, so it can't rely on anything that is missing there.
 */
export function printWindowTypes(): string {
  const platform = createPlatform();
  platform.run(bundleBootUnit('preboot-android.ts'));
  const keepPresent = (text: string, name: string) => (name in platform.window ? text : '');
  const declarations = readFileSync(browserTypes(), 'utf8')
    .replace(globalName, keepPresent)
    .replace(windowInterface, (text) => text.replace(member, keepPresent));
  platform.close();
  return declarations;
}

/** They come with the part of the compiler that is made for this machine. */
function browserTypes(): string {
  const compiler = createRequire(import.meta.url).resolve('typescript/package.json');
  const part = `@typescript/typescript-${process.platform}-${process.arch}/package.json`;
  return join(dirname(createRequire(compiler).resolve(part)), 'lib/lib.dom.d.ts');
}
