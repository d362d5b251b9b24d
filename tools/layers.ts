import { readFileSync } from 'node:fs';
import { resolveImport, type SourceFile } from './modules.ts';

/**
 * What may know of what, from the lowest layer up. A module imports from its own layer and from those below
 * it, also where it needs no more than a type. Who wants something of a higher one leaves a place for it,
 * which that fills, or asks for it by name.
 *
 * The longest path that a module lies below says where it belongs. So what puts the parts of a layer together
 * can stand above it.
 */
const LAYERS: readonly (readonly string[])[] = [
  ['boot', 'kaw/base', 'kaw/ui/base/config', 'kaw/ui/core/config'],
  ['kaw/ui', 'kaw/base/legacyGlobals'],
  ['kaw/m', 'kaw/ui/unified', 'kaw/tnt'],
  ['kaw/f', 'kaw/ui/commons', 'kaw/ui/layout', 'kaw/qo', 'kaw/hubtop'],
  [
    ...['kaw/bi', 'kaw/common', 'kaw/viz/framework', 'kaw/viz/libs', 'kaw/viz/migrate'],
    ...['kaw/viz/moduleloader', 'kaw/viz/api/VERSION'],
  ],
  ['kaw/viz/chart'],
  ['kaw/viz', 'kaw/viz/resources/classicPalettes'],
  ['kaw/viz/classic'],
  ['kaw/viz/controls', 'kaw/viz/zt5', 'kaw/viz/host', 'kaw/viz/library', 'kaw/viz/resources'],
  ['kaw/suite', 'kaw/insights', 'kaw/ui/integration'],
  ['kaw/bridge'],
];

const layerOfPath = new Map(LAYERS.flatMap((paths, layer) => paths.map((path) => [path, layer])));

const IMPORT = /^(?:import|export)\b[^;'"]*?\bfrom '(\.[^']+)'/gm;

/** Throws for the first import that points up. */
export function refuseUpwardImports(sources: readonly SourceFile[]): void {
  for (const { name, file } of sources) {
    for (const [, specifier] of readFileSync(file, 'utf8').matchAll(IMPORT)) {
      const imported = resolveImport(name, specifier);
      if (layerOf(imported) > layerOf(name)) {
        throw new Error(
          `${name} imports ${imported}, which is in a higher layer (tools/layers.ts)`,
        );
      }
    }
  }
}

function layerOf(name: string): number {
  for (let path = name; path; path = path.slice(0, Math.max(path.lastIndexOf('/'), 0))) {
    const layer = layerOfPath.get(path);
    if (layer !== undefined) {
      return layer;
    }
  }
  throw new Error(`${name} has no layer: give its folder one in tools/layers.ts`);
}
