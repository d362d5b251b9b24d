import Log from '../base/Log.ts';
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Control } from '../ui/core/Control.ts';
import Theming from '../ui/core/Theming.ts';
import IllustrationPool from './IllustrationPool.ts';
import IllustrationRenderer from './IllustrationRenderer.ts';
import ariaAssociations from './shared/ariaAssociations.ts';
import './library.ts';

/** The collections of illustrations that go with a theme, by their prefix. */
const THEME_PREFIXES = new Map([
  ['kaw_pellam', 'v5/'],
  ['kaw_pellam_dark', 'v5/'],
  ['kaw_pellam_hcb', 'v5/hc/'],
  ['kaw_pellam_hcw', 'v5/hc/'],
]);

/** Shows one picture of a set of illustrations, in the size that its media stands for. */
export class Illustration extends Control {
  static readonly CAN_NOT_BUILD_SYMBOL_MSG =
    "Some of the Control's properties are missing. Can't build Symbol ID. No SVG will be displayed.";

  static {
    declareClass(this, 'kaw.m.Illustration', {
      metadata: {
        library: 'kaw.m',
        properties: {
          set: { type: 'string', defaultValue: null },
          /** Dot, Spot, Dialog or Scene. */
          media: { type: 'string', defaultValue: null },
          type: { type: 'string', defaultValue: null },
        },
        associations: ariaAssociations,
        dnd: { draggable: true, droppable: false },
      },
      renderer: IllustrationRenderer,
    });
  }

  constructor(...args: Arguments<Illustration>) {
    super(...args);
  }

  declare _sSymbolId: string;
  declare _sIdPrefix: string;
  /** The symbol that was last reported as missing. */
  declare _missingSymbolId: string | undefined;

  override onBeforeRendering(): void {
    this._buildSymbolId();
    if (this._sSymbolId) {
      this._loadAsset();
    } else {
      Log.warning(Illustration.CAN_NOT_BUILD_SYMBOL_MSG);
    }
  }

  override onThemeChanged(): void {
    this.invalidate();
  }

  _buildSymbolId(): void {
    const [set, media, type] = [this.getSet(), this.getMedia(), this.getType()];
    const formatted = set && media && type ? this._formatType(set, type) : undefined;
    this._sSymbolId = formatted ? `${set}-${media}-${formatted.type}` : '';
    this._sIdPrefix = formatted?.prefix ?? '';
  }

  /** The type's name in the last collection of the theme that has it, else the type itself. */
  _formatType(set: string, type: string): { type: string; prefix: string } {
    const themePrefix = THEME_PREFIXES.get(Theming.getTheme());
    const collection = IllustrationPool.getIllustrationSetMetadata(set)
      ?.aCollections.filter(
        ({ prefix, mappings }) => prefix === themePrefix && Object.hasOwn(mappings, type),
      )
      .at(-1);
    return collection
      ? { type: collection.mappings[type], prefix: collection.prefix }
      : { type, prefix: '' };
  }

  /** The set's collections may be known only after the rendering, and lead to another symbol. */
  async _loadAsset(): Promise<void> {
    const written = this._sSymbolId;
    await IllustrationPool.whenSetLoaded(this.getSet() ?? '');
    if (this.isDestroyed()) {
      return;
    }
    this._buildSymbolId();
    if (this._sSymbolId === written) {
      await IllustrationPool.loadAsset(written, this.getId(), this._sIdPrefix);
    } else {
      this.invalidate();
    }
  }

  /** Tells the message that shows the illustration, once, and only of what it still shows. */
  _onAssetMissing(symbolId: string): void {
    if (symbolId === this._sSymbolId && symbolId !== this._missingSymbolId) {
      this._missingSymbolId = symbolId;
      (this.getParent() as { _handleMissingAsset?(): void } | null)?._handleMissingAsset?.();
    }
  }
}

export default Illustration;
