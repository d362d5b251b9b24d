/*
 * Limits the legend of a card to a number of entries and supplies the link that tells how many are
 * left out. The renderer counts them and calls _getMoreItemsText during rendering.
 */
import { Link } from '../m/Link.ts';
import { PlanningCalendarLegend } from '../m/PlanningCalendarLegend.ts';
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import getText from './getText.ts';
import PlanningCalendarInCardLegendRenderer from './PlanningCalendarInCardLegendRenderer.ts';

/** The legend of a calendar card: its first few entries, and how many more there are. */
export class PlanningCalendarInCardLegend extends PlanningCalendarLegend {
  static {
    declareClass(this, 'kaw.f.PlanningCalendarInCardLegend', {
      metadata: {
        library: 'kaw.f',
        properties: {
          /** Of days and appointments together. */
          visibleLegendItemsCount: { type: 'int', defaultValue: 2 },
        },
      },
      renderer: PlanningCalendarInCardLegendRenderer,
    });
  }

  declare _moreLink: Link | undefined;

  constructor(...args: Arguments<PlanningCalendarInCardLegend>) {
    super(...args);
  }

  override exit(): void {
    super.exit();
    // The link is held in a field and not in an aggregation, so it has to be destroyed here.
    this._moreLink?.destroy();
  }

  _getMoreItemsText(hiddenCount: number): Link {
    // Created once and then reused with a new text, since a second link with the same id would
    // clash with the first.
    this._moreLink ??= new Link(this.getId('more'));
    return this._moreLink.setText(`${getText('CALENDAR_LEGEND_MORE')} (${hiddenCount})`);
  }
}

export default PlanningCalendarInCardLegend;
