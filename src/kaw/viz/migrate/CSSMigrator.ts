import ObjectPath from '../../base/util/ObjectPath.ts';
import type { PropertyTree } from '../framework/core/options.ts';
import type { Migrator } from './ChartDocument.ts';

/** Turns the style sheet of an old document into properties. Names and values are taken as written. */

/** Selector → CSS property name → property path. */
export type CSSEntry = Record<string, Record<string, string>>;

export interface CSSModel {
  /** Pattern → replacement, for style sheets that still have the oldest class names. */
  _extra_viz_css?: Record<string, string>;
  /** The entries, by chart type without "info/"; "default" serves where an entry has no path. */
  [type: string]: CSSEntry | Record<string, string> | undefined;
}

const CSSMigrator = {
  /** The migrator leaves a chart type alone that the model lacks, with its style sheet. */
  factory(model: CSSModel): Migrator {
    return {
      migrate(document) {
        const type = document.type?.replace(/^info\//, '') ?? '';
        if (typeof document.css === 'string' && Object.hasOwn(model, type)) {
          document.properties = CSSMigrator._migrateCSS(
            document.properties ?? {},
            type,
            document.css,
            model,
          );
          delete document.css;
        }
        return document;
      },
    };
  },

  _migrateCSS(properties: PropertyTree, type: string, css: string, model: CSSModel): PropertyTree {
    for (const [selector, name, value] of readDeclarations(modernize(css, model))) {
      const path = findPath(model[type], selector, name) || findPath(model.default, selector, name);
      if (path) {
        ObjectPath.set(path, value, properties);
      }
    }
    return properties;
  },
};

function findPath(entry: CSSModel[string], selector: string, name: string): string | undefined {
  const paths = entry && Object.hasOwn(entry, selector) ? entry[selector] : undefined;
  return typeof paths === 'object' && Object.hasOwn(paths, name) ? paths[name] : undefined;
}

function modernize(css: string, model: CSSModel): string {
  const replacements = css.includes('.viz-') ? Object.entries(model._extra_viz_css ?? {}) : [];
  return replacements.reduce(
    (text, [pattern, replacement]) => text.replace(new RegExp(pattern, 'gm'), replacement),
    css,
  );
}

/** A rule without any ";" has no declarations, and a value with a ":" is not read. */
function* readDeclarations(
  css: string,
): Generator<[selector: string, name: string, value: string]> {
  for (const rule of css.split('}').map((piece) => piece.split('{'))) {
    const declarations = rule.length === 2 && rule[1].includes(';') ? rule[1].split(';') : [];
    for (const parts of declarations.map((declaration) => declaration.split(':'))) {
      if (parts.length === 2) {
        yield [rule[0].trim(), parts[0], parts[1].split('!important')[0]];
      }
    }
  }
}

export default CSSMigrator;
