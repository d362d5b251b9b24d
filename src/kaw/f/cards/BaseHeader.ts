/** What all card headers have: titles, a status, an icon, a timestamp, banner lines and a toolbar. */
import '../library.ts';
import '../../m/AvatarColor.ts';
import '../../m/AvatarImageFitType.ts';
import '../../m/AvatarShape.ts';
import '../../m/AvatarSize.ts';
import type { Avatar } from '../../m/Avatar.ts';
import pressKeys from '../../m/shared/pressKeys.ts';
import type { Text } from '../../m/Text.ts';
import { declareClass } from '../../ui/base/declareClass.ts';
import type { Arguments } from '../../ui/base/declared.ts';
import { Control } from '../../ui/core/Control.ts';
import type { ControlEvent } from '../../ui/events/ControlEvent.ts';
import { CardBase } from '../CardBase.ts';
import BaseHeaderRenderer from './BaseHeaderRenderer.ts';
import { DataTimestamp } from './DataTimestamp.ts';
import innerText from './util/innerText.ts';

/** A toolbar may decide for itself whether it has anything to show. */
type HeaderToolbar = Control & { updateVisibility?(): void };

/**
 * Shared by the inner aggregations below: each holds a single control that is not part of the
 * public interface.
 */
const hidden = { multiple: false, visibility: 'hidden' } as const;

/**
 * The properties are plain values; before each rendering they are copied into inner text and
 * avatar controls, which the renderer then writes out. A press comes from a tap or a key on the
 * focusable part and is fired only while the header is interactive. The timestamp is left to a
 * DataTimestamp, which is started, stopped and updated from here.
 */
export class BaseHeader extends Control {
  static {
    declareClass(this, 'kaw.f.cards.BaseHeader', {
      metadata: {
        library: 'kaw.f',
        abstract: true,
        properties: {
          title: { type: 'string', defaultValue: '' },
          titleMaxLines: { type: 'int', defaultValue: 3 },
          subtitle: { type: 'string', defaultValue: '' },
          subtitleMaxLines: { type: 'int', defaultValue: 2 },
          wrappingType: { type: 'kaw.m.WrappingType', defaultValue: 'Normal' },
          statusText: { type: 'string', defaultValue: '' },
          statusVisible: { type: 'boolean', defaultValue: true },
          iconSrc: { type: 'kaw.ui.core.URI', defaultValue: '' },
          iconInitials: { type: 'string', defaultValue: '' },
          iconAlt: { type: 'string', defaultValue: '' },
          iconDisplayShape: { type: 'kaw.m.AvatarShape', defaultValue: 'Circle' },
          iconBackgroundColor: { type: 'kaw.m.AvatarColor', defaultValue: 'Transparent' },
          iconFitType: { type: 'kaw.m.AvatarImageFitType', defaultValue: 'Cover' },
          iconSize: { type: 'kaw.m.AvatarSize', defaultValue: 'S' },
          iconVisible: { type: 'boolean', defaultValue: true },
          /** When the data is from, as a date and time. It is shown as an age. */
          dataTimestamp: { type: 'string', defaultValue: '' },
          dataTimestampUpdating: { type: 'boolean', defaultValue: false },
          /** The header can be pressed. */
          interactive: { type: 'boolean', defaultValue: false },
          /** False where the card takes the focus in its place. */
          focusable: { type: 'boolean', defaultValue: true },
        },
        aggregations: {
          toolbar: { type: 'kaw.ui.core.Control', multiple: false },
          /** Short lines at the end side. */
          bannerLines: { type: 'kaw.m.Text', multiple: true, singularName: 'bannerLine' },
          _title: { type: 'kaw.m.Text', ...hidden },
          _subtitle: { type: 'kaw.m.Text', ...hidden },
          _dataTimestamp: { type: 'kaw.m.Text', ...hidden },
          _avatar: { type: 'kaw.m.Avatar', ...hidden },
          /** Takes the place of all else, in a card that has no content to show it in. */
          _error: { type: 'kaw.ui.core.Control', ...hidden },
        },
        events: { press: { parameters: { originalEvent: { type: 'object' } } } },
      },
      renderer: BaseHeaderRenderer,
    });
  }

  declare _timestamp: DataTimestamp;
  declare _toolbarDelegate: { onBeforeRendering(): void; onAfterRendering(): void };
  declare _bPressedSpace: boolean;
  declare _bPressedEscapeOrShift: boolean;

  constructor(...args: Arguments<BaseHeader>) {
    super(...args);
  }

  override init(): void {
    this._timestamp = new DataTimestamp(this);
    // One function serves both events of the toolbar, so the margin follows when the toolbar alone
    // is rendered again and changes its width or visibility.
    const addMargin = () => this._addMarginToHeaderText();
    // a toolbar that has become invisible gets no event after its rendering
    this._toolbarDelegate = { onBeforeRendering: addMargin, onAfterRendering: addMargin };
  }

  override exit(): void {
    this._timestamp.stop();
  }

  override onBeforeRendering(): void {
    const toolbar: HeaderToolbar | null = this.getToolbar();
    // Taken off before each rendering and put back after it, so that the delegate is not
    // registered twice.
    toolbar?.addStyleClass('kawFCardHeaderToolbar').removeEventDelegate(this._toolbarDelegate);
    // Called before the toolbar is rendered, so that its visibility is settled when the margin is
    // measured.
    toolbar?.updateVisibility?.();

    for (const line of this.getBannerLines()) {
      line.setTextAlign('End').setWrapping(false);
    }
    // The getters supply the inner controls, so title and subtitle are up to date before the
    // renderer asks for them.
    this._fill(this._getTitle(), this.getTitle(), this.getTitleMaxLines());
    this._fill(this._getSubtitle(), this.getSubtitle(), this.getSubtitleMaxLines());
    // Without a source or initials no avatar is created, which also spares loading its class.
    if (this._hasIcon()) {
      this._updateAvatar();
    }
  }

  override onAfterRendering(): void {
    this.getToolbar()?.addEventDelegate(this._toolbarDelegate);
    this._addMarginToHeaderText();
  }

  /** A toolbar may move on to another header. */
  setToolbar(toolbar: Control | null | undefined): this {
    // The old toolbar must not go on changing the margin of this header. The new one gets the
    // delegate after the next rendering.
    this.getToolbar()?.removeEventDelegate(this._toolbarDelegate);
    return this.setAggregation('toolbar', toolbar);
  }

  setDataTimestamp(timestamp: string | null | undefined): this {
    // Clearing a timestamp removes its text and stops the updates; clearing one that was already
    // empty does neither.
    if (this.getDataTimestamp() && !timestamp) {
      this.destroyAggregation('_dataTimestamp');
      this._timestamp.stop();
    }
    this.setProperty('dataTimestamp', timestamp);
    // Started after the property is set, so that the new value is in place by then.
    if (timestamp) {
      this._timestamp.start();
    }
    return this;
  }

  setDataTimestampUpdating(isUpdating: boolean | null | undefined): this {
    // Null and undefined count as false for the helper, while the property receives the value as
    // given.
    this._timestamp.setUpdating(!!isUpdating);
    return this.setProperty('dataTimestampUpdating', isUpdating);
  }

  /** While it is true, what is bound shows as a placeholder. */
  isLoading(): boolean {
    return false;
  }

  getTitleId(): string {
    return this.getId('title');
  }

  /**
   * Null where the header gives up the focus; CardBase.getFocusDomRef then falls back to the
   * element of the card.
   */
  override getFocusDomRef(): HTMLElement | null {
    return this.getFocusable() ? this.getDomRef('focusable') : null;
  }

  override ontap(event: ControlEvent): void {
    if (!event.isMarked() && this._isPressable(event)) {
      // The mark keeps an interactive card around the header from firing its own press for the
      // same tap, as CardBase.ontap skips marked events.
      event.setMarked();
      this.firePress({ originalEvent: event });
    }
  }

  override onkeydown(event: ControlEvent): void {
    // Whether a key presses when it goes down or when it comes up is decided by pressKeys. It is
    // asked only for events that are pressable, so keys in the toolbar do not reach it.
    if (this._isPressable(event) && pressKeys.pressesOnDown(this, event)) {
      this.firePress({ originalEvent: event });
    }
  }

  override onkeyup(event: ControlEvent): void {
    if (this._isPressable(event) && pressKeys.pressesOnUp(this, event)) {
      this.firePress({ originalEvent: event });
    }
  }

  override onfocusout(): void {
    // A key press can span two events, so what is pending is dropped when the focus leaves between
    // them.
    pressKeys.reset(this);
  }

  _getTitle(): Text {
    return innerText(this, 'title', 'kawFCardTitle');
  }

  _getSubtitle(): Text {
    return innerText(this, 'subtitle', 'kawFCardSubtitle');
  }

  _getAvatar(): Avatar {
    let avatar = this.getAggregation('_avatar');
    if (!avatar) {
      // The class is loaded at the first use, as the import above is of the type alone. Later
      // calls return the avatar kept in the aggregation.
      avatar = new (kaw.ui.requireSync('kaw/m/Avatar'))(this.getId('avatar'));
      this.setAggregation('_avatar', avatar.addStyleClass('kawFCardIcon'), true);
    }
    return avatar;
  }

  _createDataTimestamp(): Text {
    return this._timestamp.getText();
  }

  _updateDataTimestamp(): void {
    this._timestamp.update();
  }

  _hasIcon(): boolean {
    return !!(this.getIconSrc() || this.getIconInitials());
  }

  /** The ids of all that a screen reader reads for the header, separated by blanks. */
  _getAriaLabelledBy(): string {
    const card = this.getParent();
    // The order is the order of reading. Entries for what is empty are falsy and get filtered out:
    // a header outside a card with a title, a status and no more yields two ids.
    const ids = [
      card instanceof CardBase && card.getAriaText().getId(),
      this.getTitle() && this.getTitleId(),
      this.getSubtitle() && this.getId('subtitle'),
      this.getStatusText() && this.getId('status'),
      this.getDataTimestamp() && this.getId('dataTimestamp'),
      ...this._getOwnLabelIds(),
      ...this.getBannerLines().map((line) => line.getVisible() && line.getId()),
    ];
    return ids.filter(Boolean).join(' ');
  }

  /** What is read between the timestamp and the banner lines. */
  _getOwnLabelIds(): (string | false)[] {
    // A kind of header with more to read can override this and return further ids; false is
    // allowed for what is absent.
    return [this._hasIcon() && this.getId('avatar')];
  }

  /** Keeps the texts clear of the toolbar, which lies over them. */
  _addMarginToHeaderText(): void {
    const toolbar = this.getToolbar();
    // There is no such element before the first rendering, nor while an error replaces the main
    // part; the margin is then left alone.
    const text = toolbar && this.getDomRef()?.querySelector<HTMLElement>('.kawFCardHeaderText');
    if (toolbar && text) {
      // A visible toolbar 48 pixels wide gives a margin of 48px. An invisible or unrendered one
      // gives 0, which also clears the margin of an earlier width.
      const width = toolbar.getVisible() ? toolbar.getDomRef()?.offsetWidth : 0;
      // The margin is at the inline end, so it changes sides with the direction of writing.
      text.style.marginInlineEnd = width ? `${width}px` : '0';
    }
  }

  _fill(control: Text, text: string, maxLines: number): void {
    // Title and subtitle differ in their number of lines but share the wrapping type of the
    // header.
    control.setText(text).setMaxLines(maxLines).setWrappingType(this.getWrappingType());
  }

  _updateAvatar(): void {
    this._getAvatar()
      .setDisplayShape(this.getIconDisplayShape())
      .setSrc(this.getIconSrc())
      .setInitials(this.getIconInitials())
      .setTooltip(this.getIconAlt())
      .setBackgroundColor(this.getIconBackgroundColor())
      .setDisplaySize(this.getIconSize())
      .setImageFitType(this.getIconFitType());
  }

  /** The toolbar is not part of what can be pressed. */
  _isPressable(event: ControlEvent): boolean {
    // The renderer puts the toolbar after the focusable element, not into it, so its events fail
    // this test. Before the first rendering the element is missing and nothing is pressable.
    return this.getInteractive() && !!this.getDomRef('focusable')?.contains(event.target);
  }
}

export default BaseHeader;
