/*
 * Writes a node as a root box that carries its look, with three numbered boxes inside. The first
 * holds the folded corner, the second shows the further nodes of an aggregated one, and the third
 * holds either the custom content of the current zoom level or the default title, state and texts.
 * Class names are put together from a prefix, the box number, the zoom level and the display
 * state, so a change to those strings also changes which styles apply.
 */
import type { Control } from '../../../ui/core/Control.ts';
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import Device from '../../../ui/Device.ts';
import type { ProcessFlowNode } from './ProcessFlowNode.ts';
import zoomClass from './processflow/zoomClass.ts';

const COMMON = 'kawSuiteUiCommons';
const CLASS = `${COMMON}ProcessFlowNode`;
const PART = `${CLASS}3`;
const SHADOWS = ['top', 'right', 'bottom', 'left'];

/**
 * PlannedNegative shares the class of Negative; the Planned class on the root tells the two apart.
 */
const STATES: Readonly<Record<string, string>> = {
  Positive: `${CLASS}StatePositive`,
  Negative: `${CLASS}StateNegative`,
  PlannedNegative: `${CLASS}StateNegative`,
  Critical: `${CLASS}StateCritical`,
  Neutral: `${CLASS}StateNeutral`,
  Planned: `${CLASS}StatePlanned`,
};

/** Writes a node as boxes over each other: shadows, the folded corner, a frame, and the content. */
const ProcessFlowNodeRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, node: ProcessFlowNode): void {
    const custom = node._getCurrentZoomLevelContent();
    const content = node._content;
    // Drops the controls of the last rendering. This must come before the corner, title, state and
    // texts are asked for below, or it would destroy what is about to be written.
    content.destroy();

    rm.openStart('div', node);
    if (custom) {
      rm.class(`${CLASS}Custom`);
    }
    assignNodeClasses(rm, node, 0);
    rm.openEnd();
    // Also matches joined states such as 'SelectedHighlighted'.
    if (node._getDisplayState().includes('Highlighted')) {
      writeShadows(rm, node);
    }
    openLevel(rm, node, 1);
    if (node._getFoldedCorner()) {
      rm.renderControl(content.foldedCorner());
    }
    rm.close('div');
    openLevel(rm, node, 2).close('div');
    openLevel(rm, node, 3);
    if (custom) {
      rm.openStart('div').class(`${PART}ContentPadding`).openEnd();
      rm.renderControl(custom).close('div');
    } else {
      writeContent(rm, node);
    }
    rm.close('div').close('div');
  },
};

export default ProcessFlowNodeRenderer;

function writeContent(rm: RendererInterface, node: ProcessFlowNode): void {
  const { _content: content } = node;
  const [level, state] = [node._getZoomLevel(), STATES[node.getState()]];
  const isLarge = level === 'One' || level === 'Two';

  // Leaves its div open, so each call needs a later close. Missing classes are skipped, as happens
  // with a state that is not in the table or a zoom level without a class.
  const open = (id: string, part: string, ...classes: (string | undefined)[]) => {
    rm.openStart('div', node.getId(id));
    for (const name of [...classes, zoomClass(PART + part, level), PART + part]) {
      if (name) {
        rm.class(name);
      }
    }
    return rm.openEnd();
  };
  // Renders a control into the box opened last and closes that box.
  const write = (control: Control) => rm.renderControl(control).close('div');

  open('title', 'Title');
  write(content.title());
  // This box stays open around the icon and the state text, and is closed after both.
  open('state', 'State');
  open('icon-container', 'StateIcon', state);
  write(content.stateIcon());
  open('state-text', 'StateText', state);
  write(content.stateText());
  rm.close('div');
  // The extra gap class is asked for at levels One and Two alone.
  open('text1', 'Text', isLarge ? zoomClass(`${PART}TextWithGap`, level) : undefined);
  write(content.text1());
  open('text2', 'Text');
  write(content.text2());
}

function openLevel(rm: RendererInterface, node: ProcessFlowNode, level: number): RendererInterface {
  rm.openStart('div');
  assignNodeClasses(rm, node, level);
  return rm.openEnd();
}

/** The root says how the node looks; the boxes inside follow it, and an aggregated one shows another below. */
function assignNodeClasses(rm: RendererInterface, node: ProcessFlowNode, level: number): void {
  // The root has no number in its class, while the boxes inside end in 1, 2 or 3.
  const name = `${CLASS}${level === 0 ? '' : level}`;
  const size = zoomClass(name, node._getZoomLevel());
  rm.class(name);
  if (size) {
    rm.class(size);
  }
  if (level === 0) {
    rm.class(`${CLASS}${node._getDisplayState()}`);
    // Covers both Planned and PlannedNegative.
    if (node.getState()?.startsWith('Planned')) {
      rm.class(`${CLASS}Planned`);
    }
    if (node._getNavigationFocus()) {
      rm.class(`${CLASS}NavigationFocus`);
    }
    if (node._getFoldedCorner()) {
      rm.class(`${CLASS}FoldedCorner`);
    }
  } else if (level === 2 && node.getType() === 'Aggregated') {
    assignAggregatedNodeClasses(rm, node);
  }
}

function assignAggregatedNodeClasses(rm: RendererInterface, node: ProcessFlowNode): void {
  const state = node._getDisplayState();
  const isPlain = ['Highlighted', 'Regular', 'Selected'].includes(state);
  // A state that is neither plain nor exactly 'Dimmed' takes the focused look, so 'DimmedFocused'
  // at level Four ends in AggregatedFocusedZoomLevel4.
  const look = isPlain ? '' : state === 'Dimmed' ? 'Dimmed' : 'Focused';
  const size = node._getZoomLevel() === 'Four' ? 'ZoomLevel4' : '';
  rm.class(`${CLASS}Aggregated${look}${size}`);
}

function writeShadows(rm: RendererInterface, node: ProcessFlowNode): void {
  const hasFoldedCorner = node._getFoldedCorner();
  const folded = hasFoldedCorner ? 'FoldedCorner' : '';
  // With a folded corner the top and left shadows take other classes and a fifth box is added for
  // the corner itself; right and bottom stay the same. Without one, four boxes are written.
  const classes: Readonly<Record<string, string>> = {
    top: `${folded}BorderTop`,
    right: 'BorderRight',
    bottom: 'BorderBottom',
    left: `${folded}BorderLeft`,
    corner: Device.browser.safari ? 'FoldedCornerSafari' : 'FoldedCorner',
  };
  for (const side of hasFoldedCorner ? [...SHADOWS, 'corner'] : SHADOWS) {
    rm.openStart('div').class(`${COMMON}ShadowedDivCommon`);
    rm.class(`${COMMON}ShadowedDiv${classes[side]}`).openEnd().close('div');
  }
}
