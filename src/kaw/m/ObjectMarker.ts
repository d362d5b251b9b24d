/*
 * Looks up the icon, the texts and the standard visibility for a type in one fixed table and
 * answers the renderer's questions from that entry. Everything goes through _getKind: without a
 * type it gives undefined, and then the text is empty and neither icon nor text counts as visible.
 * What the marker sets itself, its visibility and additional info, is laid over the entry on each
 * call, so nothing has to be updated when a property changes.
 */
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import type { AccessibilityInfo } from '../ui/core/Control.ts';
import { Icon } from '../ui/core/Icon.ts';
import type { ObjectMarkerType, ObjectMarkerVisibility } from './library.ts';
import ObjectMarkerRenderer from './ObjectMarkerRenderer.ts';
import ariaAssociations from './shared/ariaAssociations.ts';
import getText from './shared/getText.ts';
import { PressableControl } from './shared/PressableControl.ts';
import './library.ts';

/**
 * One entry of the table below. The markers of a type share it, so it must not be changed for a
 * single marker.
 */
interface MarkerKind {
  icon: { src: string };
  /** The key of its text, and of the one that names a user. */
  text: { value: string; withUser?: string };
  /** What it shows, unless the marker says otherwise. */
  visibility: ObjectMarkerVisibility;
}

const kind = (
  src: string,
  visibility: ObjectMarkerVisibility,
  value: string,
  withUser?: string,
): MarkerKind => ({
  icon: { src },
  text: { value, withUser },
  visibility,
});

/** Marks an object as a favourite, a draft, locked or the like: with an icon, a text or both. */
export class ObjectMarker extends PressableControl {
  /**
   * Keyed by the type, and the Record makes the compiler ask for an entry whenever a type is
   * added. An entry has both icon and text whatever its standard visibility is, since a marker may
   * choose another: Draft shows its text alone, but has an icon ready for IconOnly.
   */
  static readonly M_PREDEFINED_TYPES: Record<ObjectMarkerType, MarkerKind> = {
    Flagged: kind('kaw-icon://flag', 'IconOnly', 'OM_FLAG'),
    Favorite: kind('kaw-icon://favorite', 'IconOnly', 'OM_FAVORITE'),
    Draft: kind('kaw-icon://edit', 'TextOnly', 'OM_DRAFT'),
    Locked: kind('kaw-icon://locked', 'IconAndText', 'OM_LOCKED'),
    Unsaved: kind('kaw-icon://edit', 'IconAndText', 'OM_UNSAVED'),
    LockedBy: kind('kaw-icon://locked', 'IconAndText', 'OM_LOCKED_BY_ANOTHER_USER', 'OM_LOCKED_BY'),
    UnsavedBy: kind(
      'kaw-icon://edit',
      'IconAndText',
      'OM_UNSAVED_BY_ANOTHER_USER',
      'OM_UNSAVED_BY',
    ),
  };

  static {
    declareClass(this, 'kaw.m.ObjectMarker', {
      metadata: {
        library: 'kaw.m',
        properties: {
          type: { type: 'kaw.m.ObjectMarkerType', defaultValue: null },
          visibility: { type: 'kaw.m.ObjectMarkerVisibility', defaultValue: null },
          /** Follows the text. For LockedBy and UnsavedBy it is the name of the user. */
          additionalInfo: { type: 'string', defaultValue: '' },
          reactiveAreaMode: { type: 'kaw.m.ReactiveAreaMode', defaultValue: 'Inline' },
        },
        aggregations: {
          _icon: { type: 'kaw.ui.core.Icon', multiple: false, visibility: 'hidden' },
        },
        associations: ariaAssociations,
        events: { press: { parameters: { type: { type: 'kaw.m.ObjectMarkerType' } } } },
      },
      renderer: ObjectMarkerRenderer,
    });
  }

  constructor(...args: Arguments<ObjectMarker>) {
    super(...args);
  }

  /**
   * The renderer writes the inner span only when there is a type, hence the way back to the outer
   * element.
   */
  override getFocusDomRef(): HTMLElement | null {
    return this.getDomRef('inner') ?? super.getFocusDomRef();
  }

  /**
   * Listeners for press decide about the focus here just as they do in the renderer, so the two
   * must change together.
   */
  override getAccessibilityInfo(): AccessibilityInfo {
    return { description: this._getMarkerText(), focusable: this.hasListeners('press') };
  }

  override _press(): void {
    this.firePress({ type: this.getType() });
  }

  _getMarkerText(): string {
    const text = this._getKind()?.text;
    const info = this.getAdditionalInfo();
    if (!text) {
      return '';
    }
    // LockedBy with the info "x" takes OM_LOCKED_BY and puts "x" into it; without info it takes
    // OM_LOCKED_BY_ANOTHER_USER. Draft with "x" has no text for a user, so "x" follows its own
    // text after a blank, which the trim removes when there is no info.
    return text.withUser && info
      ? getText(text.withUser, info)
      : `${getText(text.value)} ${info}`.trim();
  }

  /**
   * The names of the enum are searched for a part: IconAndText holds both "Icon" and "Text",
   * IconOnly just the first. A new value must keep to this naming.
   */
  _isIconVisible(): boolean {
    return this._getVisibility()?.includes('Icon') ?? false;
  }

  _isTextVisible(): boolean {
    return this._getVisibility()?.includes('Text') ?? false;
  }

  /** The element around it has the name and takes the presses. */
  _getIcon(): Icon {
    const icon =
      this.getAggregation('_icon') ??
      new Icon(this.getId('icon'), { decorative: true, useIconTooltip: false });
    this.setAggregation('_icon', icon, true);
    // Set on each call, as the icon is kept while the type may have changed.
    return icon.setSrc(this._getKind()?.icon.src);
  }

  /** Nothing shows without a type. */
  _getVisibility(): ObjectMarkerVisibility | undefined {
    const standard = this._getKind()?.visibility;
    // The standard is tested first, so a visibility that is set on a marker without a type has no
    // effect.
    return standard && (this.getVisibility() ?? standard);
  }

  _getKind(): MarkerKind | undefined {
    const type = this.getType();
    return type ? ObjectMarker.M_PREDEFINED_TYPES[type] : undefined;
  }
}

export default ObjectMarker;
