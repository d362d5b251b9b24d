import Selection from '../../../framework/common/svg/Selection.ts';
import guid from '../../../framework/common/util/guid.ts';
import type InteractionService from '../../../framework/interaction/InteractionService.ts';
import composeScreenReaderText from './keyboard/composeScreenReaderText.ts';
import type { ChartNodesData } from './keyboard/events.ts';
import Zones, { type ZoneNumber } from './keyboard/Zones.ts';

const MARKER = 'markARIAforNonInteractive';
const DESCRIPTION = 'v-m-desc-noninteractive';
const LABELLED_BY = 'aria-labelledby';
const ACTIVE = 'aria-activedescendant';

/** The word in the id of a zone's text, and its elements. A chart has labels of one of the two kinds. */
const ZONES: [ZoneNumber, word: string, selectors: string[]][] = [
  [Zones.DATA_POINTS, 'DataPoint', ['.v-datapoint']],
  [
    Zones.AXIS,
    'Axis',
    ['.v-label-baseLevel', '.v-m-categoryAxis .v-axis-item', '.v-m-plot .v-axis-item'],
  ],
  [Zones.LEGEND, 'Legend', ['.v-legend-item', '.v-mbc-legend-item:not(.v-indicatedRect)']],
  [Zones.SECOND_AXIS, 'Axis2', ['.v-m-categoryAxis2 .v-axis-item']],
];

/** What assistive technology reads: a whole chart that is not interactive, else the focused element. */
const ScreenReaderUtil = {
  /** Adds a text for each zone to the chart's name, unless they are there. */
  setNonInteractiveScreenReaderDesc(chart: ChartNodesData, service: InteractionService): void {
    const { rootContainer, rootElement, chartAppId } = chart;
    if (rootContainer.attr(MARKER) === 'true') {
      return;
    }
    const group = rootElement.append('g', { class: DESCRIPTION });
    const ids = [rootContainer.attr(LABELLED_BY) ?? `${chartAppId}-title`];

    for (const [zone, word, selectors] of ZONES) {
      const elements = selectors
        .map((one) => rootElement.selectAll(one))
        .find(({ length }) => length);
      const texts = elements?.map(({ node }) => ` ${composeScreenReaderText(service, node, zone)}`);
      const id = `${chartAppId}-Aria${word}`;

      if (texts) {
        group.append('g', { 'aria-label': texts.join(''), id });
        ids.push(id);
      }
    }
    rootContainer.attrs({ [MARKER]: true, [LABELLED_BY]: ids.join(' ') });
  },

  clearNonInteractiveAria(_service: InteractionService, chart: ChartNodesData): void {
    const { rootContainer, rootElement, chartAppId } = chart;

    if (rootContainer.attr(MARKER)) {
      rootContainer.attrs({ [MARKER]: null, [LABELLED_BY]: `${chartAppId}-title` });
      rootElement.child(DESCRIPTION)?.remove();
    }
  },

  /** The document's focus stays on the container, which points to the element by an id that is new. */
  setInteractiveScreenReaderDesc(service: InteractionService, element: Element): void {
    const zone = service.getStatus('tabOrder') ?? Zones.DATA_POINTS;
    const id = `${guid()}-focus`;

    ScreenReaderUtil.clearInteractiveScreenReaderDesc(service);
    if (element instanceof SVGElement) {
      const text = composeScreenReaderText(service, element, zone, true);
      new Selection(element).attrs({ id, 'aria-label': text, focusable: true });
      service.setStatus('describedElement', element);
      service._rootNode.parent()?.attr(ACTIVE, id);
    }
  },

  clearInteractiveScreenReaderDesc(service: InteractionService): void {
    const element = service.getStatus('describedElement');

    if (element) {
      new Selection(element).attrs({ focusable: false, id: null, 'aria-label': null });
      service.removeStatus('describedElement');
      service._rootNode.parent()?.attr(ACTIVE, null);
    }
  },
};

export default ScreenReaderUtil;
