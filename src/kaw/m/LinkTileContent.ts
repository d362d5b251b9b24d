/*
 * Holds the data of one link in a tile and turns it into controls on request. The first request
 * builds a box with an icon and a link and keeps it in a hidden aggregation; each request then
 * copies the present property values into the two. A press of the inner link is fired again as
 * this element's own event, with the same modifier keys.
 */
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments, EventOf } from '../ui/base/declared.ts';
import { Element } from '../ui/core/Element.ts';
import { Icon } from '../ui/core/Icon.ts';
import { HBox } from './HBox.ts';
import { Link } from './Link.ts';

/** One of the links of a generic tile, with its icon. */
export class LinkTileContent extends Element {
  static {
    declareClass(this, 'kaw.m.LinkTileContent', {
      metadata: {
        library: 'kaw.m',
        properties: {
          iconSrc: { type: 'kaw.ui.core.URI', group: 'Data', defaultValue: null },
          linkText: { type: 'string', group: 'Data', defaultValue: '' },
          linkHref: { type: 'kaw.ui.core.URI', group: 'Data', defaultValue: null },
        },
        aggregations: { _container: { type: 'kaw.m.HBox', multiple: false, visibility: 'hidden' } },
        events: {
          linkPress: {
            allowPreventDefault: true,
            parameters: { ctrlKey: 'boolean', metaKey: 'boolean' },
          },
        },
      },
    });
  }

  declare _oIcon: Icon | undefined;
  declare _oLink: Link | undefined;

  constructor(...args: Arguments<LinkTileContent>) {
    super(...args);
  }

  /** What the tile renders; always the same control, with the values of now. */
  getLinkTileContentInstance(): HBox {
    let container = this.getAggregation('_container');
    if (!container) {
      container = new HBox().addStyleClass('kawLTC');
      // Sets _oIcon and _oLink, which the lines below rely on: whenever the box exists, so do both
      // of its parts.
      this._addItem(container);
      // The box is kept without invalidating anything, as it may be asked for in the middle of a
      // rendering.
      this.setAggregation('_container', container, true);
    }
    // through the setters, so that braces in a value are never taken for a binding
    this._oIcon!.setSrc(this.getIconSrc());
    this._oLink!.setText(this.getLinkText()).setHref(this.getLinkHref());
    return container;
  }

  _getIcon(): Icon | undefined {
    // Undefined until getLinkTileContentInstance has been called for the first time.
    return this._oIcon;
  }

  _getLink(): Link | undefined {
    return this._oLink;
  }

  _addItem(container: HBox): void {
    this._oIcon = new Icon({ size: '1rem' });
    this._oLink = new Link({ press: (event) => this._onLinkPress(event) });
    container.addItem(this._oIcon).addItem(this._oLink);
  }

  _onLinkPress(event: EventOf<Link, 'press'>): void {
    this.fireLinkPress({
      ctrlKey: event.getParameter('ctrlKey'),
      metaKey: event.getParameter('metaKey'),
    });
  }
}

export default LinkTileContent;
