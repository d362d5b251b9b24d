/*
 * Writes an object header as an outer div, an inner styled div and, inside that, either the
 * condensed or the full arrangement. render() opens and closes both divs, and the private methods
 * it calls in between close whatever they open. The attributes and statuses arrive already
 * filtered, so they are laid out here without another look at their visibility. The title text,
 * icon, intro and number are controls kept by the header, which have to be up to date before
 * render() runs.
 */
import type { Control } from '../../ui/core/Control.ts';
import type { RendererInterface } from '../../ui/core/rendering/RendererInterface.ts';
import type { ObjectAttribute } from '../ObjectAttribute.ts';
import type { ObjectHeader } from '../ObjectHeader.ts';
import writeTooltip from '../shared/writeTooltip.ts';
import common from './common.ts';
import type { States } from './findStates.ts';

/** One rendering of an object header in the classic layout: title and number, then rows of attributes and statuses. */
export class ClassicLayout {
  private readonly rm: RendererInterface;
  private readonly header: ObjectHeader;
  private readonly states: States;

  constructor(rm: RendererInterface, header: ObjectHeader, states: States) {
    this.rm = rm;
    this.header = header;
    this.states = states;
  }

  render(): void {
    const { rm, header } = this;
    // Without a title renderTitle() writes no element, so the region gets no label rather than the
    // id of something absent. The id builds on 'titleText', which HeaderParts gives to the title's
    // Text.
    const labelledby = header.getTitle()
      ? { value: header.getId('titleText-inner'), append: true }
      : undefined;

    rm.openStart('div', header).openEnd();
    rm.openStart('div')
      .class('kawMOH')
      .class(header.getCondensed() ? 'kawMOHC' : '');
    // Background, tooltip and accessibility state all go into the start tag that is still open, so
    // they must come before openEnd().
    common.writeBackground(rm, header, 'kawMOH');
    writeTooltip(rm, header);
    rm.accessibilityState(header, { role: 'region', labelledby }).openEnd();
    if (header.getCondensed()) {
      this.renderCondensed();
    } else {
      this.renderFull();
    }
    rm.openStart('div').class('kawMOHLastDivider').openEnd().close('div');
    rm.close('div').close('div');
  }

  private renderCondensed(): void {
    // For a condensed header findStates() leaves at most one attribute. With none to show this is
    // undefined, and the block ends after the number.
    const [attribute] = this.states.attributes;
    this.renderTitleBlock(false);
    this.renderNumber();
    if (attribute) {
      this.renderAttribute(attribute, false);
    }
  }

  private renderFull(): void {
    const { rm, header } = this;
    const markers = header._getVisibleMarkers();
    const { attributes, statuses } = this.states;
    // the markers share the first row's place for a status
    const statusRows: Control[][] = statuses.map((status) => [status]);
    if (markers.length > 0) {
      statusRows.unshift(markers);
    }

    common.renderIntro(rm, header, 'kawMOH');
    this.renderTitleBlock(header._hasIcon());
    this.renderNumber();
    common.renderAdditionalNumbers(rm, header);
    // The longer list sets the number of rows. One attribute with markers and two statuses gives
    // max(1, 3) = 3 rows: attribute and markers, then each status without an attribute.
    for (let row = 0; row < Math.max(attributes.length, statusRows.length); row++) {
      this.renderRow(attributes[row], statusRows[row] ?? []);
    }
  }

  private renderTitleBlock(withIcon: boolean): void {
    const { rm, header } = this;
    rm.openStart('div', header.getId('titlediv')).class('kawMOHTitleDiv');
    rm.class(withIcon ? 'kawMOHTitleIcon' : '').class(
      header.getNumber() ? '' : 'kawMOHTitleDivFull',
    );
    rm.openEnd();
    if (withIcon) {
      common.renderIcon(rm, header, 'kawMOH');
    }
    if (header.getShowTitleSelector()) {
      rm.openStart('div').class('kawMOHTitleAndArrow').openEnd();
      this.renderTitle();
      common.renderArrow(rm, header, 'kawMOH');
      rm.close('div');
    } else {
      this.renderTitle();
    }
    rm.close('div');
  }

  private renderTitle(): void {
    const { rm, header } = this;
    // An empty title leaves out this element only; the title div around it, and the arrow if there
    // is one, are still written.
    if (!header.getTitle()) {
      return;
    }
    const tag = header._isTitleLink() ? 'a' : 'div';
    const heading = common.getHeadingTag(header);

    rm.openStart(tag, header.getId('title')).class('kawMOHTitle');
    if (header._isTitleLink()) {
      // class() hands back the render manager, so the link's attributes land in the same open
      // start tag.
      common.writeLink(rm.class('kawMOHTitleActive'), header);
    }
    rm.class(header.getShowTitleSelector() ? 'kawMOHTitleFollowArrow' : '').openEnd();
    rm.openStart(heading).openEnd().renderControl(header._parts.titleText).close(heading);
    rm.close(tag);
  }

  private renderNumber(): void {
    // HeaderParts fills this aggregation, and destroys it when the header has no number, so its
    // presence decides whether the div is written.
    const number = this.header.getAggregation('_objectNumber');
    if (number) {
      this.rm.openStart('div', this.header.getId('numberdiv')).class('kawMOHNumberDiv').openEnd();
      this.rm.renderControl(number).close('div');
    }
  }

  private renderRow(attribute: ObjectAttribute | undefined, statuses: Control[]): void {
    const { rm } = this;
    // Looking at the first entry is enough, because renderFull() puts either one status or nothing
    // but markers into a row. For an empty row both flags are undefined.
    const isProgress = statuses[0]?.isA('kaw.m.ProgressIndicator');
    const isMarker = statuses[0]?.isA('kaw.m.ObjectMarker');

    rm.openStart('div').class('kawMOHAttrRow').openEnd();
    if (attribute) {
      this.renderAttribute(attribute, statuses.length === 0);
    } else if (isProgress) {
      // A progress indicator without an attribute still gets an empty attribute cell before it.
      // Other statuses go without one.
      rm.openStart('div').class('kawMOHAttr').openEnd().close('div');
    }
    if (statuses.length > 0) {
      rm.openStart('div').class(isProgress || isMarker ? 'kawMOHStatusFixedWidth' : 'kawMOHStatus');
      rm.class(isMarker ? 'kawMObjStatusMarker' : '').openEnd();
      for (const status of statuses) {
        rm.renderControl(status);
      }
      rm.close('div');
    }
    rm.close('div');
  }

  private renderAttribute(attribute: ObjectAttribute, fillsRow: boolean): void {
    this.rm
      .openStart('div')
      .class('kawMOHAttr')
      .style('width', fillsRow ? '100%' : '')
      .openEnd();
    this.rm.renderControl(attribute).close('div');
  }
}

export default ClassicLayout;
