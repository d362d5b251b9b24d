/*
 * Shows a heading whose text comes from an associated title element or from its own property,
 * unless a content control takes the place of both. The choice is made in `_getTitle`, which the
 * text lookup, the change watching and the renderer share. Before each rendering the title
 * subscribes to the chosen source, so that a later change there draws it again, and on exit it
 * lets go of the source.
 */
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { type AccessibilityInfo, Control } from '../ui/core/Control.ts';
import { Element } from '../ui/core/Element.ts';
import type { TitleLevel } from '../ui/core/library.ts';
import TitleRenderer from './TitleRenderer.ts';
import './library.ts';

/** An element that holds a title for others to show. */
export interface TitleSource extends Element {
  getText(): string;
  getLevel(): TitleLevel;
}

const DEFAULT_ARIA_LEVEL = 2;

/** A heading. Its level says where it stands in the page, its style how it looks. */
export class Title extends Control {
  static {
    declareClass(this, 'kaw.m.Title', {
      metadata: {
        library: 'kaw.m',
        interfaces: ['kaw.ui.core.IShrinkable'],
        properties: {
          text: { type: 'string', group: 'Data', defaultValue: '' },
          level: { type: 'kaw.ui.core.TitleLevel', defaultValue: 'Auto' },
          titleStyle: { type: 'kaw.ui.core.TitleLevel', defaultValue: 'Auto' },
          width: { type: 'kaw.ui.core.CSSSize', defaultValue: null },
          textAlign: { type: 'kaw.ui.core.TextAlign', defaultValue: 'Initial' },
          textDirection: { type: 'kaw.ui.core.TextDirection', defaultValue: 'Inherit' },
          wrapping: { type: 'boolean', defaultValue: false },
          wrappingType: { type: 'kaw.m.WrappingType', defaultValue: 'Normal' },
        },
        defaultAggregation: 'content',
        aggregations: {
          /** Shown instead of the text. */
          content: { type: 'kaw.ui.core.Control', multiple: false },
        },
        associations: {
          /** Its text, level and tooltip count instead, unless there is content. */
          title: { type: 'kaw.ui.core.Element', multiple: false },
        },
      },
      renderer: TitleRenderer,
    });
  }

  constructor(...args: Arguments<Title>) {
    super(...args);
  }

  /**
   * The source that is listened to at present. Only `_watch` writes it, which keeps attaching and
   * detaching paired.
   */
  declare _watchedTitle: TitleSource | undefined;

  /**
   * Content or association may have changed since the last rendering, so the source is looked up
   * anew each time.
   */
  override onBeforeRendering(): void {
    this._watch(this._getTitle());
  }

  override exit(): void {
    this._watch(undefined);
  }

  override getAccessibilityInfo(): AccessibilityInfo {
    const content = this.getContent();
    return content
      ? { role: 'heading', children: [content] }
      : { role: 'heading', description: this.getTextsToBeHyphenated().main, focusable: false };
  }

  /**
   * The renderer asks for the text under the same key, `main`.
   */
  getTextsToBeHyphenated(): Record<string, string> {
    return { main: (this._getTitle() ?? this).getText() };
  }

  /** The associated title, where it counts. */
  _getTitle(): TitleSource | undefined {
    // Callers take undefined as "use this title itself", which also covers content being set.
    return this.getContent()
      ? undefined
      : (Element.getElementById(this.getTitle()) as TitleSource | undefined);
  }

  /** For a title without a level: that of its style. */
  _getAriaLevel(): number {
    // Cuts off the first letter: "H3" gives 3, while "Auto" leaves "uto", which is not a number,
    // so the default of 2 applies.
    return Number(this.getTitleStyle().slice(1)) || DEFAULT_ARIA_LEVEL;
  }

  _watch(title: TitleSource | undefined): void {
    // Without this check each rendering would detach and attach the same source again.
    if (title !== this._watchedTitle) {
      this._watchedTitle?.detachEvent('_change', this._onTitleChange, this);
      // Relies on `attachEvent` returning its element. Without a title undefined is stored, so a
      // later source is attached afresh.
      this._watchedTitle = title?.attachEvent('_change', this._onTitleChange, this);
    }
  }

  _onTitleChange(): void {
    this.invalidate();
  }
}

export default Title;
