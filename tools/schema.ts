/**
 * Writes docs/manifest.schema.json, which knows every key of a card manifest: `npm run schema`.
 * Its texts are the comments in the sources.
 */
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { manifestSchema } from './schema/manifestSchema.ts';

const file = join(import.meta.dirname, '../docs/manifest.schema.json');
writeFileSync(file, `${JSON.stringify(manifestSchema(), null, 2)}\n`);
