/*
 * Holds the data and events of a deprecated tile whose subclasses and renderer fill in the look.
 * The title lives twice, in a property and in an inner text control that is the one rendered, and
 * the setter keeps both in step. A tap and the select key both end in the same press event. The
 * warning icon is made at the start and used by the renderer in the failed state.
 */
import { Text } from '../../../m/Text.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { Control } from '../../../ui/core/Control.ts';
import { Icon } from '../../../ui/core/Icon.ts';
import InfoTileRenderer from './InfoTileRenderer.ts';
import './library.ts';
import getText from './util/getText.ts';

/** The base of older tiles: a title, a description and a footer around one control. */
export class InfoTile extends Control {
  static {
    // One description shared by the three text properties. Their default is null, so readers have
    // to supply an empty string.
    const text = { type: 'string', defaultValue: null };
    declareClass(this, 'kaw.suite.ui.commons.InfoTile', {
      metadata: {
        deprecated: true,
        library: 'kaw.suite.ui.commons',
        properties: {
          title: text,
          description: text,
          footer: text,
          size: { type: 'kaw.suite.ui.commons.InfoTileSize', defaultValue: 'Auto' },
          state: { type: 'kaw.suite.ui.commons.LoadState', defaultValue: 'Loading' },
        },
        defaultAggregation: 'content',
        aggregations: {
          content: { type: 'kaw.ui.core.Control', multiple: false },
          titleText: { type: 'kaw.m.Text', multiple: false, visibility: 'hidden' },
        },
        events: { press: {} },
      },
      renderer: InfoTileRenderer,
    });
  }

  declare _warningIcon: Icon;

  constructor(...args: Arguments<InfoTile>) {
    super(...args);
  }

  override init(): void {
    // The icon is held in a plain field and not in an aggregation, so exit has to destroy it.
    this._warningIcon = new Icon(this.getId('warn-icon'), { src: 'kaw-icon://notification' });
    // A long title is cut after two lines.
    this.setAggregation('titleText', new Text(this.getId('title'), { maxLines: 2 }), true);
  }

  override exit(): void {
    this._warningIcon.destroy();
  }

  get _failedText(): string {
    // Looked up at each reading, not stored with the tile.
    return getText('INFOTILE_CANNOT_LOAD_TILE');
  }

  getTitle(): string {
    // Reads the text control, not the property, and gives an empty string if that control is
    // missing.
    return this.getAggregation('titleText')?.getText() ?? '';
  }

  setTitle(title: string | null | undefined): this {
    // The text control is what appears on the page, so it has to get the new title as well as the
    // property below.
    this.getAggregation('titleText')?.setProperty('text', title, true);
    // copies of the tile look here
    this.setProperty('title', title, true).invalidate();
    return this;
  }

  override ontap(): void {
    this.firePress();
  }

  override onkawselect(): void {
    this.firePress();
  }
}
export default InfoTile;
