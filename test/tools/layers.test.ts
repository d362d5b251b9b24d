/*
 * Runs the layer check twice: over the project's own sources, which must pass, and over one
 * made-up module, whose import must be refused under one name and accepted under another.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { refuseUpwardImports } from '../../tools/layers.ts';
import { findSources } from '../../tools/modules.ts';

it('no module knows of a layer above its own', () => {
  expect(() => refuseUpwardImports(findSources())).not.toThrow();
});

it('names an import that points up, also of a type alone', () => {
  const folder = mkdtempSync(join(tmpdir(), 'layers-'));
  const file = join(folder, 'Model.ts');
  // The import spans several lines and brings a type alone, so a search line by line or for values
  // would miss it. Seen from kaw/ui/model, '../../m/Input.ts' is kaw/m/Input.
  writeFileSync(file, "import type {\n  Input,\n} from '../../m/Input.ts';\n");

  expect(() => refuseUpwardImports([{ name: 'kaw/ui/model/Model', file }])).toThrow(
    'kaw/ui/model/Model imports kaw/m/Input, which is in a higher layer',
  );
  // The same file passes under a name in kaw/ui/commons: the layer follows from the module's name,
  // not from the folder of the file.
  expect(() => refuseUpwardImports([{ name: 'kaw/ui/commons/Model', file }])).not.toThrow();
  rmSync(folder, { recursive: true });
});
