/** The library of business controls, such as the timeline. It is loaded when a card needs it. */
import type { ValueOf } from '../../../base/util/enumOf.ts';
import mobileLibrary from '../../../m/library.ts';
import declareLibrary from '../../../ui/core/lib/declareLibrary.ts';

const settings = {
  name: 'kaw.suite.ui.commons',
  dependencies: ['kaw.ui.core', 'kaw.m'],
  noLibraryCSS: true,
};

const library = declareLibrary(settings, {
  /** None takes the height that is set. */
  FacetOverviewHeight: ['None', 'XS', 'S', 'M', 'L', 'XL', 'XXL', 'Auto'],
  /** Operators that every expression may use. All these are keys in lower case. */
  CalculationBuilderBasicOperator: ['+', '-', '*', '/', '(', ')', ','],
  CalculationBuilderComparisonOperator: ['<', '>', '<=', '>=', '=', '!='],
  /** What a part of an expression stands for. Empty is a parameter that is still to be given. */
  CalculationBuilderItemKind: [
    ...(['Empty', 'Operator', 'CustomOperator', 'Variable', 'Function', 'CustomFunction'] as const),
    ...(['Literal', 'Error'] as const),
  ],
  /** The views of the expression: tiles and a text, or one of them. */
  CalculationBuilderLayoutMode: ['Default', 'VisualTextualReadOnly', 'VisualOnly', 'TextualOnly'],
  CalculationBuilderLogicalOperator: ['and', 'or', 'not'],
  /** When a typed text is checked. */
  CalculationBuilderValidationTrigger: ['LiveChange', 'FocusOut'],
  /** Whether the user picks files only, or folders too. */
  FilePickerModes: ['All', 'FileOnly'],
  FilePickerSelectionMode: ['SingleSelect', 'MultiSelect'],
  /** Whether files are picked to be read, or a place to write one. */
  FilePickerType: ['Export', 'Upload'],
  ImageEditorContainerTool: ['Transform', 'Crop', 'Filter'],
  /** The history has its controls anyway. */
  ImageEditorContainerToolButton: ['Filter', 'Transform', 'Crop', 'History'],
  /** What the user does with the picture: resize it, or choose what is cut off. */
  ImageEditorMode: ['Default', 'Resize', 'CropRectangle', 'CropEllipse', 'CropCustomShape'],
  /** What a picture can be exported as. */
  ImageFormat: { Png: 'image/png', Jpeg: 'image/jpeg' },
  networkgraph: {
    /** The side of the node on which a button stands. */
    ActionButtonPosition: ['Left', 'Right'],
    /** Which way the head of an arrow points: to the end of the line, to its start, nowhere, or both. */
    ArrowOrientation: ['ParentOf', 'ChildOf', 'None', 'Both'],
    ArrowPosition: ['Start', 'Middle', 'End'],
    /** An element's status may also be the key of a status that the application has defined. */
    ElementStatus: ['Standard', 'Success', 'Warning', 'Error', 'Information'],
    HeaderCheckboxState: ['Hidden', 'Unchecked', 'Checked'],
    /** What a layout gives a place: groups with their nodes, nodes alone, or two columns of groups. */
    LayoutRenderType: ['LayeredWithGroups', 'Forces', 'TwoColumns'],
    LineType: ['Solid', 'Dashed', 'Dotted'],
    /** How a layered layout lines up the nodes of neighbouring layers. */
    NodePlacement: ['BrandesKoepf', 'LinearSegments', 'NetworkSimplex', 'Simple'],
    /** With Custom, the application draws the content. */
    NodeShape: ['Box', 'Circle', 'Custom'],
    Orientation: ['LeftRight', 'RightLeft', 'TopBottom', 'BottomTop'],
    /** How nodes are drawn: inside the picture, or as elements of the page above it. */
    RenderType: ['Svg', 'Html'],
  },
  HeaderContainerView: ['Horizontal', 'Vertical'],
  // those of older tiles that are handed on to controls of the mobile library
  DeviationIndicator: mobileLibrary.DeviationIndicator,
  InfoTileSize: mobileLibrary.Size,
  InfoTileValueColor: mobileLibrary.ValueColor,
  LoadState: mobileLibrary.LoadState,
  InfoTileTextColor: ['Positive', 'Critical', 'Negative'],
  /** Where steps find no room in one line, they wrap or scroll. */
  MicroProcessFlowLayout: ['Wrap', 'Scrolling', 'ScrollingWithResizer'],
  /** How a line of a process flow looks beside the selected and the highlighted ones. */
  ProcessFlowConnectionState: ['Regular', 'Highlighted', 'Dimmed', 'Selected'],
  ProcessFlowConnectionLabelState: ['Neutral', 'Positive', 'Critical', 'Negative'],
  ProcessFlowConnectionType: ['Normal', 'Planned'],
  ProcessFlowDisplayState: [
    'Regular',
    'RegularFocused',
    'Highlighted',
    'HighlightedFocused',
    'Dimmed',
    'DimmedFocused',
    'Selected',
    'SelectedFocused',
    'SelectedHighlighted',
    'SelectedHighlightedFocused',
  ],
  ProcessFlowNodeState: [
    'Positive',
    'Negative',
    'Critical',
    'Neutral',
    'Planned',
    'PlannedNegative',
  ],
  /** An aggregated node stands for several. */
  ProcessFlowNodeType: ['Single', 'Aggregated'],
  /** One is the largest. */
  ProcessFlowZoomLevel: ['One', 'Two', 'Three', 'Four'],
  statusindicator: {
    /** Clockwise and CounterClockwise are for circular fillings. */
    FillingDirectionType: ['Up', 'Down', 'Left', 'Right', 'Clockwise', 'CounterClockwise'],
    FillingType: ['Linear', 'Circular', 'None'],
    HorizontalAlignmentType: ['Left', 'Middle', 'Right'],
    LabelPositionType: ['Left', 'Right', 'Top', 'Bottom'],
    SizeType: ['None', 'Small', 'Medium', 'Large', 'ExtraLarge'],
    VerticalAlignmentType: ['Top', 'Middle', 'Bottom'],
  },
  taccount: { TAccountPanelState: ['Default', 'Table'] },
  /** Colours that have a meaning in every theme. */
  SemanticColorType: ['Neutral', 'Good', 'Critical', 'Bad', 'Accent'],
  /** Whether the content of a group keeps a distance from its title. */
  ThingGroupDesign: ['ZeroIndent', 'TopIndent'],
  /** The side of the axis on which the entries stand. */
  TimelineAlignment: ['Left', 'Right'],
  TimelineAxisOrientation: ['Vertical', 'Horizontal'],
  /** Range is the time range when it is cleared. */
  TimelineFilterKind: ['Data', 'Time', 'Search', 'Range'],
  TimelineGroupType: ['None', 'Year', 'Quarter', 'Month', 'Week', 'Day'],
  TimelineScrollingFadeout: ['None', 'Area', 'AreaWithButtons'],
  ValueStatus: ['Neutral', 'Positive', 'Critical', 'Negative'],
});

type Graph = typeof library.networkgraph;

export type ActionButtonPosition = ValueOf<Graph['ActionButtonPosition']>;
export type ArrowOrientation = ValueOf<Graph['ArrowOrientation']>;
export type ArrowPosition = ValueOf<Graph['ArrowPosition']>;
export type CalculationBuilderItemKind = ValueOf<typeof library.CalculationBuilderItemKind>;
export type DeviationIndicator = ValueOf<typeof library.DeviationIndicator>;
export type FacetOverviewHeight = ValueOf<typeof library.FacetOverviewHeight>;
export type HeaderCheckboxState = ValueOf<Graph['HeaderCheckboxState']>;
export type ImageEditorContainerTool = ValueOf<typeof library.ImageEditorContainerTool>;
export type ImageEditorContainerToolButton = ValueOf<typeof library.ImageEditorContainerToolButton>;
export type ImageEditorMode = ValueOf<typeof library.ImageEditorMode>;
export type ImageFormat = ValueOf<typeof library.ImageFormat>;
export type InfoTileSize = ValueOf<typeof library.InfoTileSize>;
export type InfoTileValueColor = ValueOf<typeof library.InfoTileValueColor>;
export type LayoutRenderType = ValueOf<Graph['LayoutRenderType']>;
export type LoadState = ValueOf<typeof library.LoadState>;
export type NodePlacement = ValueOf<Graph['NodePlacement']>;
export type Orientation = ValueOf<Graph['Orientation']>;
export type ProcessFlowConnectionLabelState = ValueOf<
  typeof library.ProcessFlowConnectionLabelState
>;
export type ProcessFlowConnectionState = ValueOf<typeof library.ProcessFlowConnectionState>;
export type ProcessFlowConnectionType = ValueOf<typeof library.ProcessFlowConnectionType>;
export type ProcessFlowDisplayState = ValueOf<typeof library.ProcessFlowDisplayState>;
export type ProcessFlowNodeState = ValueOf<typeof library.ProcessFlowNodeState>;
export type ProcessFlowZoomLevel = ValueOf<typeof library.ProcessFlowZoomLevel>;
export type TimelineAlignment = ValueOf<typeof library.TimelineAlignment>;
export type TimelineAxisOrientation = ValueOf<typeof library.TimelineAxisOrientation>;
export type TimelineFilterKind = ValueOf<typeof library.TimelineFilterKind>;
export type TimelineGroupType = ValueOf<typeof library.TimelineGroupType>;
export type TimelineScrollingFadeout = ValueOf<typeof library.TimelineScrollingFadeout>;

export default library;
