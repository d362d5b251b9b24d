/*
 * Turns an article into a list row that reports a press together with its link. A tap or the Enter
 * key first runs the handler of the base class and then _press. The description goes through an
 * HTML control that is made on first use and refilled whenever _getDescriptionControl is called,
 * which the renderer does each time it draws the row.
 */
import { ListItemBase } from '../../../m/ListItemBase.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { HTML } from '../../../ui/core/HTML.ts';
import type { ControlEvent } from '../../../ui/events/ControlEvent.ts';
import FeedItemHeaderRenderer from './FeedItemHeaderRenderer.ts';
import articleProperties from './feeds/articleProperties.ts';
import setAllowedUrl from './feeds/setAllowedUrl.ts';
import './library.ts';

/** An article as a row of a list: its picture, its title and how it begins. */
export class FeedItemHeader extends ListItemBase {
  static {
    declareClass(this, 'kaw.suite.ui.commons.FeedItemHeader', {
      metadata: {
        deprecated: true,
        library: 'kaw.suite.ui.commons',
        properties: {
          ...articleProperties,
          /** Markup, which is sanitised. */
          description: { type: 'string', defaultValue: null },
        },
        aggregations: {
          _description: { type: 'kaw.ui.core.HTML', multiple: false, visibility: 'hidden' },
        },
        events: { press: { parameters: { link: 'kaw.ui.core.URI' } } },
      },
      renderer: FeedItemHeaderRenderer,
    });
  }

  constructor(...args: Arguments<FeedItemHeader>) {
    super(...args);
  }

  setImage(url: string | null | undefined): this {
    return setAllowedUrl(this, 'FeedItemHeader', 'image', url);
  }

  setLink(url: string | null | undefined): this {
    return setAllowedUrl(this, 'FeedItemHeader', 'link', url);
  }

  /** Rows of an active type press without the link, so this one presses by itself. */
  override hasActiveType(): boolean {
    return false;
  }

  override ontap(event: ControlEvent): void {
    super.ontap(event);
    this._press(event);
  }

  override onkawenter(event: ControlEvent): void {
    super.onkawenter(event);
    this._press(event);
  }

  /**
   * Cancels the default action of the browser and hands the link to the listeners, so following it
   * is up to them.
   */
  _press(event: ControlEvent): void {
    event.preventDefault();
    this.firePress({ link: this.getLink() });
  }

  _getDescriptionControl(): HTML {
    // The control has a fixed id, so it must be reused: a second one made under the same id would
    // clash with the first. Sanitising is switched on at creation, before any content is set.
    const control =
      this.getAggregation('_description') ??
      new HTML(this.getId('feedItemHeaderDescription'), { sanitizeContent: true });
    this.setAggregation('_description', control, true);
    // The div gives the markup a single root element, even if the description is plain text or has
    // several elements. A null description becomes an empty div.
    return control.setContent(`<div>${this.getDescription() ?? ''}</div>`);
  }
}
export default FeedItemHeader;
