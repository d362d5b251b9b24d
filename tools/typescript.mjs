// `node --import ./tools/typescript.mjs tool.ts` runs a tool from its source: types are erased in
// place, so lines stay. This file is both what registers the hook and the hook itself.
import { readFile } from 'node:fs/promises';
import { register } from 'node:module';
import { fileURLToPath } from 'node:url';
import { isMainThread } from 'node:worker_threads';
import { transformSync } from 'amaro';

if (isMainThread) {
  register(import.meta.url);
}

export async function load(url, context, nextLoad) {
  if (!url.endsWith('.ts')) {
    return nextLoad(url, context);
  }
  const source = await readFile(fileURLToPath(url), 'utf8');
  return {
    format: 'module',
    shortCircuit: true,
    source: transformSync(source, { mode: 'strip-only' }).code,
  };
}
