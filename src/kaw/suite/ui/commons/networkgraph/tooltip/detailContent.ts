/** The controls that tell what is known about an element of a graph. Texts from data go in by setters. */
import { CustomListItem } from '../../../../../m/CustomListItem.ts';
import { FlexBox } from '../../../../../m/FlexBox.ts';
import { FlexItemData } from '../../../../../m/FlexItemData.ts';
import { IconTabBar } from '../../../../../m/IconTabBar.ts';
import { IconTabFilter } from '../../../../../m/IconTabFilter.ts';
import { List } from '../../../../../m/List.ts';
import { StandardListItem } from '../../../../../m/StandardListItem.ts';
import { Text } from '../../../../../m/Text.ts';
import { VBox } from '../../../../../m/VBox.ts';
import type { Control } from '../../../../../ui/core/Control.ts';
import { Icon } from '../../../../../ui/core/Icon.ts';
import getText from '../../util/getText.ts';
import type { ElementBase } from '../ElementBase.ts';
import { Group } from '../Group.ts';
import type { GraphElement } from '../graph/places.ts';
import { Line } from '../Line.ts';
import type { Node } from '../Node.ts';

const CLASS = 'kawSuiteUiCommonsNetwork';
const NO_POINTER = `${CLASS}GraphNoPointerEvents`;

const detailContent = {
  // A node without a title falls back to its label. Groups and lines don't: their empty text makes
  // header() return nothing, and the content starts with the ends of the line or with the facts.
  of(item: GraphElement): Control[] {
    return [
      ...header(
        item.getTitle() || (item instanceof Group || item instanceof Line ? '' : item._getLabel()),
      ),
      ...(item instanceof Line ? [ends(item)] : []),
      ...(item instanceof Group ? ofGroup(item) : facts(item)),
    ];
  },

  links(node: Node): Control[] {
    const links = new List();
    for (const link of node.getActionLinks()) {
      // A control has one parent, so adding the node's own link to the list would take it away
      // from the node. The suffix keeps the ids of copy and original apart.
      const copy = link.clone('-inTooltip', undefined, {
        cloneChildren: true,
        cloneBindings: false,
      });
      const box = new FlexBox({ renderType: 'Bare' });
      box.addItem(copy.addStyleClass('kawUiTinyMargin'));
      links.addItem(new CustomListItem({ content: box }));
    }
    return [...header(getText('NETWORK_GRAPH_TOOLTIP_EXTERNAL_LINKS')), links];
  },
};

function header(text: string): Control[] {
  // The setter takes the text as it is. Among the settings of the constructor, a text with braces
  // such as "{name}" could be read as a binding.
  const title = new Text({ width: '100%', textAlign: 'Center' }).setText(text);
  // An empty text gives an empty list, so callers can spread the result without a check.
  return text ? [area(title.addStyleClass(`${CLASS}TooltipTitle`))] : [];
}

function area(text: Text): Control {
  return new VBox({ width: '100%', items: text }).addStyleClass(`${CLASS}TooltipArea`);
}

/**
 * Returns an empty list when there is neither a description nor an attribute. ofGroup() relies on
 * this to decide whether it needs tabs.
 */
function facts(element: ElementBase): Control[] {
  const text = element.getDescription();
  const attributes = element.getAttributes();
  const description = new Text({ textAlign: 'Initial' }).addStyleClass(
    `${CLASS}TooltipDescription`,
  );
  const list = new List();

  for (const attribute of attributes) {
    // A function, since label and value each need a layout object of their own: one object can't
    // belong to two controls.
    const half = () => new FlexItemData({ baseSize: '50%' });
    const label = new Text({ layoutData: half() }).setText(attribute.getLabel());
    const value = new Text({ width: '100%', textAlign: 'End', layoutData: half() });
    const line = new FlexBox({ items: [label, value.setText(attribute.getValue())] });
    list.addItem(new CustomListItem({ content: line.addStyleClass(`${CLASS}TooltipLine`) }));
  }
  return [
    ...(text ? [area(description.setText(text))] : []),
    ...(attributes.length > 0 ? [list] : []),
  ];
}

/** What is known of the group itself shares the room with its nodes. */
function ofGroup(group: Group): Control[] {
  // Made first, because its length decides the form of the result: the bare list of nodes, or two
  // tabs with the facts in front.
  const own = facts(group);
  const nodes = new List();
  // Nodes without a label would be blank rows and are skipped. If none is left, the list is still
  // returned, but empty.
  for (const node of group.getNodes().filter((each) => each._getLabel())) {
    const item = new StandardListItem().setTitle(node._getLabel());
    nodes.addItem(item.setIcon(node.getIcon()));
  }
  if (own.length === 0) {
    return [nodes];
  }
  // The key also selects the text: 'nodes' leads to NETWORK_GRAPH_TOOLTIP_LIST_OF_NODES. A new tab
  // needs an entry in TAB_TEXTS, or its text key ends in "undefined".
  const tab = (key: string, content: Control[]) =>
    new IconTabFilter({ key, content }).setText(getText(`NETWORK_GRAPH_TOOLTIP_${TAB_TEXTS[key]}`));
  return [new IconTabBar({ items: [tab('details', own), tab('nodes', [nodes])] })];
}

/**
 * May stand below the function that reads it, as that runs only once the module has been loaded.
 */
const TAB_TEXTS: Record<string, string> = { details: 'INFORMATION', nodes: 'LIST_OF_NODES' };

/** The names of the two nodes, and between them which way the line leads. */
function ends(line: Line): Control {
  // The node may be undefined. Its label is made all the same, so the other one keeps its side.
  const label = (node: Node | undefined, textAlign: 'Begin' | 'End') =>
    new Text({ width: '50%', textAlign })
      .setText(node?._getLabel())
      .addStyleClass(`${NO_POINTER} ${CLASS}LineTooltipLabel`);
  // 'Both' gives two icons, the other orientations one each. An orientation that ICONS_BETWEEN
  // doesn't list would fail here.
  const icons = ICONS_BETWEEN[line.getArrowOrientation()].map((src) =>
    new Icon({ src }).addStyleClass(
      `kawUiTinyMarginBeginEnd ${NO_POINTER} ${CLASS}LineTooltipFromToIcon`,
    ),
  );
  // The node where the line starts comes first whatever the orientation is; for 'ChildOf' the
  // arrow between them points back to it.
  const items = [label(line.getFromNode(), 'Begin'), ...icons, label(line.getToNode(), 'End')];
  return new FlexBox({
    renderType: 'Bare',
    width: '100%',
    justifyContent: 'Center',
    items,
  }).addStyleClass(`${CLASS}LineTooltipFromTo`);
}

const ICONS_BETWEEN = {
  ParentOf: ['kaw-icon://arrow-right'],
  ChildOf: ['kaw-icon://arrow-left'],
  None: ['kaw-icon://less'],
  Both: ['kaw-icon://arrow-left', 'kaw-icon://arrow-right'],
};

export default detailContent;
