/*
 * Holds one content control with a footer, and adjusts the document after rendering. While it is
 * disabled, a delegate on the content removes the tab stop each time the content renders, also
 * when it does so alone. The delegate has to follow the content: it is taken off when the content
 * is replaced and put on anew before each rendering.
 */
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { Control } from '../../../ui/core/Control.ts';
import type { EventDelegate } from '../../../ui/core/Element.ts';
import './library.ts';
import TileContent2X2Renderer from './TileContent2X2Renderer.ts';
import altTextOf from './tiles/altTextOf.ts';
import footerText from './tiles/footerText.ts';

/** One area of a two-by-two tile: a control above a footer. Disabled, it keeps the focus out. */
export class TileContent2X2 extends Control {
  static {
    const text = { type: 'string', defaultValue: null };
    declareClass(this, 'kaw.suite.ui.commons.TileContent2X2', {
      metadata: {
        deprecated: true,
        library: 'kaw.suite.ui.commons',
        properties: {
          footer: text,
          size: { type: 'kaw.suite.ui.commons.InfoTileSize', defaultValue: 'Auto' },
          unit: text,
          disabled: { type: 'boolean', defaultValue: false },
        },
        defaultAggregation: 'content',
        aggregations: { content: { type: 'kaw.ui.core.Control', multiple: false } },
      },
      renderer: TileContent2X2Renderer,
    });
  }

  /** Takes the content out of the tab chain after each rendering. */
  declare _withoutTabStop: EventDelegate;

  constructor(...args: Arguments<TileContent2X2>) {
    super(...args);
  }

  override init(): void {
    this._withoutTabStop = {
      onAfterRendering: () => this.getContent()?.getDomRef()?.removeAttribute('tabindex'),
    };
  }

  setContent(content: Control | null | undefined, suppressInvalidate?: boolean): this {
    // The former content may be used elsewhere, where it must keep its tab stop.
    this.getContent()?.removeEventDelegate(this._withoutTabStop);
    return this.setAggregation('content', content, suppressInvalidate);
  }

  setDisabled(disabled: boolean | null | undefined, suppressInvalidate?: boolean): this {
    return this.setProperty('disabled', disabled, suppressInvalidate);
  }

  getAltText(): string {
    return altTextOf(this.getContent()) ?? '';
  }

  override onBeforeRendering(): void {
    const content = this.getContent();
    // Removed first in any case, so that repeated renderings do not add it twice and an enabled
    // tile loses it.
    content?.removeEventDelegate(this._withoutTabStop);
    if (this.getDisabled()) {
      content?.addEventDelegate(this._withoutTabStop);
    }
  }

  /** Without a tooltip of its own, it has one for all that it holds. */
  override onAfterRendering(): void {
    const root = this.getDomRef();
    if (root && !this.getTooltip_AsString()) {
      // The titles inside would otherwise appear in place of the common one. A content tooltip
      // 'Sales' and a footer text 'Today' give two lines, 'Sales' and 'Today'; without a content
      // tooltip the first line is empty.
      for (const element of root.querySelectorAll('[title]')) {
        element.removeAttribute('title');
      }
      root.title = `${this.getContent()?.getTooltip_AsString() ?? ''}\n${this._getFooterText()}`;
    }
  }

  _getFooterText(): string {
    return footerText(this.getUnit(), this.getFooter());
  }

  _getContentType(): string {
    const name = this.getContent()?.getMetadata().getName();
    // Compares the exact class name, so a subclass of the news content gets the empty string.
    return name === 'kaw.suite.ui.commons.NewsContent' ? 'News' : '';
  }
}
export default TileContent2X2;
