/*
 * Keeps the texts of a feed entry as properties and shows the content text through an inner text
 * control. That control is created in init and gets the current text before rendering. The tap and
 * the select handler both end in the press event.
 */
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Control } from '../ui/core/Control.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import FeedContentRenderer from './FeedContentRenderer.ts';
import { Text } from './Text.ts';

/** The content of a tile that shows an entry of a feed, with a short value. */
export class FeedContent extends Control {
  static {
    declareClass(this, 'kaw.m.FeedContent', {
      metadata: {
        library: 'kaw.m',
        properties: {
          contentText: { type: 'string', defaultValue: '' },
          subheader: { type: 'string', defaultValue: '' },
          value: { type: 'string', defaultValue: '' },
          valueColor: { type: 'kaw.m.ValueColor', defaultValue: 'Neutral' },
          /** The number of characters of the value that are shown. By default only decimals are left out. */
          truncateValueTo: { type: 'int', defaultValue: 0 },
        },
        aggregations: {
          _contentText: { type: 'kaw.m.Text', multiple: false, visibility: 'hidden' },
        },
        events: { press: {} },
      },
      renderer: FeedContentRenderer,
    });
  }

  constructor(...args: Arguments<FeedContent>) {
    super(...args);
  }

  override init(): void {
    this.setAggregation('_contentText', new Text(this.getId('content-text')), true);
  }

  /**
   * Empty parts drop out: the content text "News", no subheader and the value "12" give two lines,
   * with no blank line between them.
   */
  getAltText(): string {
    return [this.getContentText(), this.getSubheader(), this.getValue()].filter(Boolean).join('\n');
  }

  /**
   * A new contentText reaches the inner control here and not in the setter, so until the next
   * rendering that control still holds the old text.
   */
  override onBeforeRendering(): void {
    this.getAggregation('_contentText')?.setText(this.getContentText());
  }

  override ontap(): void {
    this.firePress();
  }

  /**
   * Unlike the tap, this also stops the browser's default action for the event.
   */
  override onkawselect(event: ControlEvent): void {
    event.preventDefault();
    this.firePress();
  }
}

export default FeedContent;
