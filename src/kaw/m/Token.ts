/*
 * Represents one value that can be selected and offered for deletion. A tap or Space flips the
 * selection and fires `select`; a tap on the icon, Delete or Backspace ends in `_requestDeletion`,
 * which fires `delete` but removes nothing itself. The delete icon is made before a rendering that
 * finds none.
 */
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Control } from '../ui/core/Control.ts';
import followLanguage from '../ui/core/followLanguage.ts';
import { Icon } from '../ui/core/Icon.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import ariaAssociations from './shared/ariaAssociations.ts';
import getText from './shared/getText.ts';
import TokenRenderer from './TokenRenderer.ts';
import './library.ts';

/** One chosen value, which the user can select and ask to be removed. */
export class Token extends Control {
  static {
    declareClass(this, 'kaw.m.Token', {
      metadata: {
        library: 'kaw.m',
        properties: {
          key: { type: 'string', group: 'Data', defaultValue: '' },
          text: { type: 'string', group: 'Data', defaultValue: '' },
          textDirection: { type: 'kaw.ui.core.TextDirection', defaultValue: 'Inherit' },
          selected: { type: 'boolean', defaultValue: false },
          editable: { type: 'boolean', defaultValue: true },
          /** These four are set by the container. */
          editableParent: { type: 'boolean', defaultValue: true },
          truncated: { type: 'boolean', defaultValue: false },
          posinset: { type: 'int', defaultValue: null },
          setsize: { type: 'int', defaultValue: null },
        },
        aggregations: { deleteIcon: { type: 'kaw.ui.core.Icon', multiple: false } },
        associations: ariaAssociations,
        events: {
          select: { parameters: { selected: { type: 'boolean' } } },
          /** The token stays until its owner removes it. */
          delete: {},
        },
      },
      renderer: TokenRenderer,
    });
  }

  constructor(...args: Arguments<Token>) {
    super(...args);
  }

  /** Not in `init`, where a copy would get two icons of one id. */
  override onBeforeRendering(): void {
    // An icon that is already set is kept, so later renderings reuse the first one.
    if (!this.getDeleteIcon()) {
      const icon = new Icon(this.getId('icon'), { src: 'kaw-icon://decline', noTabStop: true });
      followLanguage(icon, () => icon.setTooltip(getText('TOKEN_ICON_TOOLTIP')));
      icon.addStyleClass('kawMTokenIcon');
      this.setAggregation('deleteIcon', icon, true);
    }
  }

  override ontap(event: ControlEvent): void {
    // The icon lies inside the token, so its taps arrive here too and must not change the
    // selection.
    if (event.srcControl === this.getDeleteIcon()) {
      this._requestDeletion(event);
    } else {
      this.onkawspace(event);
    }
  }

  override onkawspace(event: ControlEvent): void {
    // The mark tells enclosing controls that the event is dealt with; a toolbar, for one, ignores
    // marked taps.
    event.setMarked();
    event.preventDefault();
    // The event parameter is read after the setter has run, so an unselected token fires with
    // `selected` true.
    this.setSelected(!this.getSelected()).fireSelect({ selected: this.getSelected() });
  }

  override onkawdelete(event: ControlEvent): void {
    this._requestDeletion(event);
  }

  override onkawbackspace(event: ControlEvent): void {
    this._requestDeletion(event);
  }

  /**
   * Both flags must be true: a container can block deletion for its tokens without touching their
   * own `editable`.
   */
  _isDeletable(): boolean {
    return this.getEditable() && this.getEditableParent();
  }

  /** A text that is cut can be read in full there. */
  _getTooltip(): string {
    // An explicit tooltip wins over the cut text. The empty result makes the renderer leave out
    // the `title` attribute.
    return this.getTooltip_AsString() || (this.getTruncated() ? this.getText() : '');
  }

  _requestDeletion(event: ControlEvent): void {
    // When deletion isn't allowed the event stays unmarked and keeps its default action, so others
    // can still handle it.
    if (this._isDeletable()) {
      event.setMarked();
      event.preventDefault();
      this.fireDelete();
    }
  }
}
export default Token;
