import type { ModuleManifest, PropertyDefinitions, StyleProperties } from '../manifests/types.ts';
import type ElementStyle from './ElementStyle.ts';
import propertiesStyledBy from './propertiesStyledBy.ts';
import type Sheet from './Sheet.ts';
import StyledElement from './StyledElement.ts';

export type StyledManifest = Pick<ModuleManifest, 'css' | 'properties'>;

/**
 * The styles of one module: it asks here for those of its parts by their classes, which its manifest
 * declares. The managers of a chart form a tree below one without a manifest, and share their sheets.
 */
export class Manager {
  el: StyledElement | undefined;
  /** By class, or by a chain of classes as the manifest writes it. */
  readonly subEls: Record<string, StyledElement> = {};
  /** All that were applied to the chart; a new module catches up with them. */
  readonly sheets: Sheet[];
  children: Manager[] = [];
  /** The module's class. */
  name?: string;
  readonly moduleProperties?: PropertyDefinitions | null;
  /** Whose properties `applyProperty` sets. */
  module?: { setProperties?(properties: Record<string, unknown>): unknown };

  private readonly _parent?: Manager;
  private readonly _kind?: string | null;

  constructor(
    sheets: Sheet[] = [],
    manifest?: StyledManifest | null,
    element?: StyledElement | null,
    subElementKind?: string | null,
    parent?: Manager,
  ) {
    this.el = element ?? new StyledElement();
    this.sheets = sheets;
    this.moduleProperties = manifest?.properties;
    this._kind = subElementKind;
    this._parent = parent;
    this.el.styleManager(this);

    for (const [key, part] of Object.entries(manifest?.css ?? {})) {
      if (part) {
        this._addPart(key, part.value);
      }
    }
  }

  /** The present style of a part; nothing for a class that the manifest does not declare. */
  query(className: string): ElementStyle | undefined {
    return this.subEls[className]?.currentStyle();
  }

  /** The style that the manifest gives the part. */
  queryDefault(className: string): ElementStyle | undefined {
    return this.subEls[className]?.defaultStyle();
  }

  cssText(className: string): string | undefined {
    return this.query(className)?.toString();
  }

  /** The manager of a module within this one. */
  child(
    manifest?: StyledManifest | null,
    name?: string | null,
    nodeName?: string | null,
    subElementKind?: string | null,
  ): Manager {
    const element = this.el!.child(name ?? '', nodeName, subElementKind);
    const child = new Manager(this.sheets, manifest, element, subElementKind, this);

    if (name) {
      child.name = name;
      // a module that is made again takes the place of the one that was cleaned away
      this.children = this.children.filter((former) => former.name !== name || !former._isGone());
    }
    this.children.push(child);
    return child;
  }

  /** Gives the modules and parts below this one the styles of the sheet, which is not kept. */
  applyCSS(sheet: Sheet): this {
    sheet.iterate((selector, properties) => {
      for (const element of this.el!.queryAll(selector)) {
        element.update(selector, properties);
      }
    });
    return this;
  }

  /** The property as the last of the elements has it that the sheet's selectors name. */
  getCSS(sheet: Sheet, property: string): string | undefined {
    let value: string | undefined;

    sheet.iterate((selector) => {
      for (const element of this.el!.queryAll(selector)) {
        value = element.currentStyle()[property];
      }
    });
    return value;
  }

  /** The styles below this manager as style text: what sheets have set, or with true all of it. */
  getCurrentCSS(withDefaults?: boolean): string {
    const rules = new Map<string, string>();

    this._collectRules(rules, '', withDefaults === true);
    return [...rules]
      .filter(([, declarations]) => declarations)
      .map(([selector, declarations]) => `${selector}{${declarations}}`)
      .join('');
  }

  /** Sets the module's properties that a style of this selector stands for. */
  applyProperty(selector: string, style: string, value: unknown): this {
    const className = selector.trim().split(/\s+/).at(-1)!;
    const properties = propertiesStyledBy(this.moduleProperties, { className, style, value });

    if (Object.keys(properties).length > 0) {
      this.module?.setProperties?.(properties);
    }
    return this;
  }

  /** Takes away the elements of the modules within this one, which are about to be made again. */
  cleanChildren(): this {
    this.el!.cleanChildren();
    return this;
  }

  destroy(): void {
    this.el?.destroy();
    this.el = undefined;
    this.children = [];
    if (this._parent) {
      this._parent.children = this._parent.children.filter((child) => child !== this);
    }
  }

  private _isGone(): boolean {
    return this.el === undefined || this.el.isRemoved();
  }

  private _addPart(key: string, defaults: StyleProperties): void {
    const chain = key
      .trim()
      .split(/\s+/)
      .map((link) => link.slice(1).replaceAll('.', ' '));
    const part = this.el!.child(chain, undefined, this._kind, defaults);

    for (const name of chain.length === 1 ? chain[0].split(' ') : [key]) {
      this.subEls[name] = part;
    }
    for (const sheet of this.sheets) {
      sheet.iterate((selector, properties) => {
        if (part.match(selector)) {
          part.update(selector, properties);
        }
      });
    }
  }

  /** A selector that has been met is not written again, even if the first had no styles. */
  private _collectRules(rules: Map<string, string>, outer: string, withDefaults: boolean): void {
    const path = this.name ? `${outer} .${this.name}` : outer;

    for (const [key, part] of Object.entries(this.subEls)) {
      const selector = `${path} ${key.startsWith('.') ? '' : '.'}${key}`;
      const style = withDefaults ? part.currentStyle() : part.userStyle();

      rules.set(selector, rules.get(selector) ?? style.toString());
    }
    for (const child of this.children) {
      child._collectRules(rules, path, withDefaults);
    }
  }
}

export default Manager;
