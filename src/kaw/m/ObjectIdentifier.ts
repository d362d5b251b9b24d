/*
 * Shows a title with a text below it and swaps the hidden child that draws the title between a
 * link and a plain text. The swap happens late, in getTitleControl, so the renderer, the focus
 * lookup and the accessibility info go through that method and get a child that fits titleActive
 * at that moment. A press on the link leaves the control as titlePress.
 */
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { type AccessibilityInfo, Control } from '../ui/core/Control.ts';
import { InvisibleText } from '../ui/core/InvisibleText.ts';
import { Link } from './Link.ts';
import ObjectIdentifierRenderer from './ObjectIdentifierRenderer.ts';
import getText from './shared/getText.ts';
import { Text } from './Text.ts';

/** The name of an object, perhaps as a link, with a text below that tells it from others. */
export class ObjectIdentifier extends Control {
  /** What screen readers call it. */
  static get OI_ARIA_ROLE(): string {
    return getText('OI_ARIA_ROLE');
  }

  static {
    declareClass(this, 'kaw.m.ObjectIdentifier', {
      metadata: {
        library: 'kaw.m',
        properties: {
          title: { type: 'string', defaultValue: '' },
          text: { type: 'string', defaultValue: '' },
          /** The title is a link. */
          titleActive: { type: 'boolean', defaultValue: false },
          reactiveAreaMode: { type: 'kaw.m.ReactiveAreaMode', defaultValue: 'Inline' },
        },
        aggregations: {
          _titleControl: { type: 'kaw.ui.core.Control', multiple: false, visibility: 'hidden' },
        },
        associations: {
          ariaLabelledBy: {
            type: 'kaw.ui.core.Control',
            multiple: true,
            singularName: 'ariaLabelledBy',
          },
        },
        events: { titlePress: { parameters: { domRef: { type: 'object' } } } },
      },
      renderer: ObjectIdentifierRenderer,
    });
  }

  constructor(...args: Arguments<ObjectIdentifier>) {
    super(...args);
  }

  /**
   * Only a link takes the focus itself; with a plain title the control answers as any other does.
   */
  override getFocusDomRef(): HTMLElement | null {
    return this.getTitleActive() ? this.getTitleControl().getFocusDomRef() : super.getFocusDomRef();
  }

  override getAccessibilityInfo(): AccessibilityInfo {
    const info = this.getTitleControl().getAccessibilityInfo();
    // The role is put in front of the type that the child reports, and the trim drops the blank
    // when the child reports none. Without title and text the type stays as the child gave it.
    if (this.getTitle() || this.getText()) {
      info.type = `${ObjectIdentifier.OI_ARIA_ROLE} ${info.type ?? ''}`.trim();
    }
    info.description = `${info.description} ${this.getText()}`;
    return info;
  }

  /** A link or a text, as the identifier's properties are now. */
  getTitleControl(): Link | Text {
    const control = this.getTitleActive() ? this._getTitleLink() : this._getTitleText();
    if (control !== this.getAggregation('_titleControl')) {
      // The new child exists before the old one is destroyed. Their ids end differently, in txt
      // and link, so both can live for that moment.
      this.destroyAggregation('_titleControl', 'KeepDom');
      this.setAggregation('_titleControl', control, true);
    }
    return control.setText(this.getTitle());
  }

  _getTitleText(): Text {
    const current = this.getAggregation('_titleControl');
    return current instanceof Text ? current : new Text(this.getId('txt'));
  }

  _getTitleLink(): Link {
    const current = this.getAggregation('_titleControl');
    const link = current instanceof Link ? current : this._createTitleLink();
    const roleId = InvisibleText.getStaticId('kaw.m', 'OI_ARIA_ROLE');
    const labels = [...this.getAriaLabelledBy(), roleId, this.getId('text')].filter(Boolean);
    // The ids are compared as one joined string, so order counts too. Equal lists leave the link
    // untouched, which matters because this runs on each lookup of an active title and not just
    // after a change.
    if (labels.join() !== link.getAriaLabelledBy().join()) {
      link.removeAllAriaLabelledBy();
      for (const id of labels) {
        link.addAriaLabelledBy(id);
      }
    }
    return link.setReactiveAreaMode(this.getReactiveAreaMode());
  }

  _createTitleLink(): Link {
    const link: Link = new Link(this.getId('link'), {
      wrapping: true,
      // The arrow function reads the link only when it is pressed, by which time the constant has
      // its value.
      press: () => this.fireTitlePress({ domRef: link.getDomRef() }),
    });
    return link;
  }
}

export default ObjectIdentifier;
