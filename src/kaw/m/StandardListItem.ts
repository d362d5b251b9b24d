/*
 * Holds the state and the decisions behind a ready-made list row, while its renderer writes the
 * elements. A wrapping text over the limit goes through _getCutText, which serves the rendering,
 * the announcement for screen readers and the toggling alike, so all three agree on what is shown.
 * Which parts are expanded is kept in _expanded. A toggle changes that record first and then
 * replaces the texts in the page. The picture is either the avatar, whose size the row sets, or an
 * image made from the icon.
 */
import type { ResourceBundle } from '../base/i18n/ResourceBundle.ts';
import Log from '../base/Log.ts';
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import type { Icon } from '../ui/core/Icon.ts';
import Device from '../ui/Device.ts';
import Geometry from '../ui/dom/Geometry.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import type { Avatar } from './Avatar.ts';
import type { Image } from './Image.ts';
import ImageHelper from './ImageHelper.ts';
import { ListItemBase } from './ListItemBase.ts';
import library from './library.ts';
import StandardListItemRenderer from './StandardListItemRenderer.ts';
import getText from './shared/getText.ts';
import themeFont from './shared/themeFont.ts';

export type TextPart = 'title' | 'description';

/** How a text that may be cut is shown: the text, what follows it, and the label of its button. */
export interface ShownText {
  /**
   * These names are also the endings of element ids: the renderer writes titleText, titleThreeDots
   * and titleButton, and _toggleExpandCollapse finds them by going through the keys. Renaming one
   * means changing the renderer too.
   */
  Text: string;
  ThreeDots: string;
  Button: string;
}

const PARTS: TextPart[] = ['title', 'description'];

/** In rem. */
const MAX_INFO_WIDTH = 7.5;
/** In characters: more than that width takes. Thousands of accents on one letter would take seconds to measure. */
const MEASURED_LENGTH = 200;
const INVERTED_PADDING = 0.625;

/** The ready-made row: a title, a description, a picture, and a short text with a state at the end. */
export class StandardListItem extends ListItemBase {
  static {
    declareClass(this, 'kaw.m.StandardListItem', {
      metadata: {
        library: 'kaw.m',
        properties: {
          title: { type: 'string', defaultValue: '' },
          description: { type: 'string', defaultValue: '' },
          icon: { type: 'kaw.ui.core.URI', defaultValue: '' },
          iconInset: { type: 'boolean', defaultValue: true },
          info: { type: 'string', defaultValue: '' },
          infoState: { type: 'kaw.ui.core.ValueState', defaultValue: 'None' },
          infoStateInverted: { type: 'boolean', defaultValue: false },
          /** Long texts wrap, and are cut after the limit until the user asks for more. */
          wrapping: { type: 'boolean', defaultValue: false },
          /** 0 stands for the device's limit. */
          wrapCharLimit: { type: 'int', defaultValue: 0 },
        },
        aggregations: {
          /** Takes the place of the icon. The row decides its size. */
          avatar: { type: 'kaw.m.Avatar', multiple: false },
        },
      },
      renderer: StandardListItemRenderer,
    });
  }

  /** The parts whose full text is shown. */
  declare _expanded: Partial<Record<TextPart, boolean>> | undefined;
  declare _image: Icon | Image | undefined;

  constructor(...args: Arguments<StandardListItem>) {
    super(...args);
  }

  override exit(): void {
    super.exit();
    // The picture sits in a field and in none of the aggregations declared here, so the row
    // destroys it itself.
    this._image?.destroy('KeepDom');
  }

  setAvatar(avatar: Avatar | null | undefined): this {
    if (avatar && avatar !== this.getAvatar()) {
      // Replaces the setter on this one avatar, so a size set from outside has no effect and
      // chaining still works. _getAvatar gets past this by calling setProperty.
      avatar.addStyleClass('kawMSLIAvatar').setDisplaySize = () => avatar;
    }
    return this.setAggregation('avatar', avatar);
  }

  setWrapCharLimit(limit: number | null | undefined): this {
    // A negative limit is refused and the former one stays. 0 and null go through, and
    // _getWrapCharLimit then falls back to the device's limit.
    if (limit && limit < 0) {
      Log.error(`The property wrapCharLimit must be 0 or greater than 0 - ${this.getId()}`);
      return this;
    }
    return this.setProperty('wrapCharLimit', limit);
  }

  override getContentAnnouncement(bundle: ResourceBundle): string {
    const button = bundle.getText('ACC_CTR_TYPE_BUTTON');
    // Announces what is visible: a cut part gives its shortened text and its toggle, an uncut one
    // its full text. With the title "Abc", no description, the info "New" and no state, the result
    // is "Abc . New", as empty entries are filtered out.
    const texts = PARTS.flatMap((part) => {
      const cut = this._getCutText(part);
      const toggle = cut && `${cut.Button}${part === 'title' ? ' ' : ' . '}${button}`;
      return cut ? [cut.Text, toggle] : this.getProperty(part);
    });
    return [...texts, this.getInfo(), this._describeInfoState(bundle)]
      .filter(Boolean)
      .join(' . ')
      .trim();
  }

  override ontouchstart(event: ControlEvent): void {
    // The mark has to be set before the base class handles the event, so that it can tell a touch
    // on a toggle from one on the row.
    if (this._findToggle(event)) {
      event.setMarked();
    }
    super.ontouchstart(event);
  }

  override ontap(event: ControlEvent): void {
    this._checkExpandCollapse(event);
    super.ontap(event);
  }

  override onkawselect(event: ControlEvent): void {
    // The toggles are spans with the role of a button, and a span makes no click out of a key, so
    // they need this way in as well.
    this._checkExpandCollapse(event);
  }

  override onThemeChanged(): void {
    // The width was measured in the font of the former theme. Where no info is rendered, there is
    // no element and nothing happens.
    this.getDomRef('info')?.style.setProperty(
      'min-width',
      this._getInfoTextMinWidth(this._measureInfoTextWidth()),
    );
  }

  _describeInfoState(bundle: ResourceBundle): string {
    const state = this.getInfoState();
    // A state equal to the row's highlight adds nothing new. With the info state Error and the
    // highlight None, the text for LIST_ITEM_STATE_ERROR is used; with both Error, none is.
    const isNews = state !== 'None' && state !== this.getHighlight();
    return isNews ? bundle.getText(`LIST_ITEM_STATE_${state.toUpperCase()}`) : '';
  }

  _getAvatar(): Avatar | undefined {
    return this.getAvatar()?.setProperty('displaySize', this.getIconInset() ? 'XS' : 'S', true);
  }

  _getImage(): Icon | Image | undefined {
    const src = this.getIcon();
    if (!src) {
      return undefined;
    }
    const [inset, thumb] = ['kawMSLIImg', 'kawMSLIImgThumb'];
    // The class that applies comes first and the other second, as the former image is handed over
    // for reuse and may still carry the class of the other setting.
    const classes = this.getIconInset() ? [inset, thumb] : [thumb, inset];
    const settings = { src, decorative: true, useIconTooltip: false };
    this._image = ImageHelper.getImageControl(
      this.getId('img'),
      this._image,
      this,
      settings,
      [classes[0]],
      [classes[1]],
    );
    return this._image;
  }

  /** In rem. */
  _measureInfoTextWidth(): number {
    const font = this.getInfoStateInverted() ? themeFont('Small', 'bold') : themeFont('Medium');
    const measured = this.getInfo().slice(0, MEASURED_LENGTH);
    // Pixels are rounded up and then divided by the base font size: 57.2 pixels at a base of 16px
    // give 58 / 16 = 3.625.
    return Math.ceil(Geometry.textWidth(measured, font)) / Number.parseFloat(library.BaseFontSize);
  }

  /** With large letters a phone has no room for it, and the counter would lie on its end. */
  _getInfoTextMinWidth(width: number): string {
    const padding = this.getInfoStateInverted() ? INVERTED_PADDING : 0;
    // A width of 3.625 gives 3.625rem, or 4.25rem when inverted. Anything above 7.5 gives 7.5rem,
    // without the padding.
    return `min(${width > MAX_INFO_WIDTH ? MAX_INFO_WIDTH : width + padding}rem, 75%)`;
  }

  _getWrapCharLimit(): number {
    return this.getWrapCharLimit() || (Device.system.phone ? 100 : 300);
  }

  _getCollapsedText(text: string): string {
    return text.slice(0, this._getWrapCharLimit());
  }

  /** Nothing where the text needs no button. */
  _getCutText(part: TextPart): ShownText | undefined {
    const text = this.getProperty(part);
    // A text exactly as long as the limit stays whole. At a limit of 100, 100 characters get no
    // button, and 101 are cut to the first 100.
    if (!this.getWrapping() || text.length <= this._getWrapCharLimit()) {
      return undefined;
    }
    return this._expanded?.[part]
      ? { Text: text, ThreeDots: ' ', Button: getText('EXPANDABLE_TEXT_SHOW_LESS') }
      : {
          Text: this._getCollapsedText(text),
          ThreeDots: ' ... ',
          Button: getText('EXPANDABLE_TEXT_SHOW_MORE'),
        };
  }

  _findToggle({ target }: ControlEvent): TextPart | undefined {
    return PARTS.find((part) => target.id === this.getId(`${part}Button`));
  }

  _checkExpandCollapse(event: ControlEvent): void {
    const part = this._findToggle(event);
    if (part) {
      event.preventDefault();
      event.setMarked();
      // A part that was never toggled has no entry, which counts as collapsed, so its first toggle
      // expands it.
      this._toggleExpandCollapse(part, !!this._expanded?.[part]);
    }
  }

  /** Shows at once, without a rendering. */
  _toggleExpandCollapse(part: TextPart, isExpanded: boolean): void {
    // Has to come before _getCutText, which reads this record to choose the texts. Later
    // renderings read it too and show the same.
    this._expanded = { ...this._expanded, [part]: !isExpanded };
    for (const [suffix, text] of Object.entries(this._getCutText(part) ?? {})) {
      // A string given to replaceChildren becomes a text node, so markup in a title is shown as
      // characters and not interpreted.
      this.getDomRef(part + suffix)?.replaceChildren(text);
    }
  }
}
export default StandardListItem;
