/** Where the cards of a run come from. Files are served to the runtime as a server would. */
import { existsSync, readdirSync, readFileSync, statSync } from 'node:fs';
import { basename, dirname, join, resolve } from 'node:path';

export interface CardSource {
  id: string;
  url: string;
  /** The folder that answers for the URLs next to the manifest, by their common start. */
  files: Record<string, string>;
  /** What stands in a file. */
  manifest?: unknown;
}

const examples = join(import.meta.dirname, '../../examples');

export function findExamples(): CardSource[] {
  // not every engine lists them in order
  const names = readdirSync(examples).sort();
  return names.map((name) => toSource(join(examples, name, 'manifest.json')));
}

/** Throws with one line for a file that is missing or no JSON. */
export function toSource(place: string): CardSource {
  if (/^https?:\/\//.test(place)) {
    return { id: 'card', url: place, files: {} };
  }

  // npm runs its scripts in the project's folder, wherever it was called
  const file = resolve(process.env.INIT_CWD ?? '.', place);
  if (!existsSync(file) || !statSync(file).isFile()) {
    throw new Error(`${place}: there is no such file`);
  }
  let manifest: unknown;
  try {
    manifest = JSON.parse(readFileSync(file, 'utf8'));
  } catch (error) {
    throw new Error(`${place}: ${(error as Error).message.replace(/\s+/g, ' ')}`);
  }

  const name = basename(file, '.json');
  const id = (name === 'manifest' ? basename(dirname(file)) : name).replace(/[^\w-]/g, '_');
  const folderUrl = `https://files.example/${id}/`;
  return {
    id,
    url: folderUrl + encodeURIComponent(basename(file)),
    files: { [folderUrl]: dirname(file) },
    manifest,
  };
}
