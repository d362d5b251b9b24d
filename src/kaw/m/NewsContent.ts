/*
 * Keeps a news text and a subheader as string properties and shows them through two hidden text
 * controls that it creates itself. Before rendering, the strings are copied into those controls,
 * so the properties remain the source and the controls only mirror them. A tap and the select
 * event both end in the same press event.
 */
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Control } from '../ui/core/Control.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import NewsContentRenderer from './NewsContentRenderer.ts';
import { Text } from './Text.ts';

/** The content of a tile that shows a piece of news. */
export class NewsContent extends Control {
  static {
    declareClass(this, 'kaw.m.NewsContent', {
      metadata: {
        library: 'kaw.m',
        properties: {
          contentText: { type: 'string', defaultValue: '' },
          subheader: { type: 'string', defaultValue: '' },
        },
        aggregations: {
          _contentText: { type: 'kaw.m.Text', multiple: false, visibility: 'hidden' },
          _subheaderText: { type: 'kaw.m.Text', multiple: false, visibility: 'hidden' },
        },
        events: { press: {} },
      },
      renderer: NewsContentRenderer,
    });
  }

  constructor(...args: Arguments<NewsContent>) {
    super(...args);
  }

  override init(): void {
    // The ids are built from the control's own id, which keeps them apart when several contents
    // share a page.
    this.setAggregation('_contentText', new Text(this.getId('content-text')), true);
    this.setAggregation('_subheaderText', new Text(this.getId('subheader-text')), true);
  }

  getAltText(): string {
    // Empty parts drop out, so a text without a subheader gives no trailing line break.
    return [this.getContentText(), this.getSubheader()].filter(Boolean).join('\n');
  }

  override onBeforeRendering(): void {
    this.getAggregation('_contentText')?.setText(this.getContentText());
    this.getAggregation('_subheaderText')?.setText(this.getSubheader());
  }

  override ontap(): void {
    this.firePress();
  }

  override onkawselect(event: ControlEvent): void {
    // Cancels the browser's own default action, so that the event leads to the press alone.
    event.preventDefault();
    this.firePress();
  }
}
export default NewsContent;
