/** The enumerations by which the properties of the mobile controls are typed. */
import AvatarBadgeColor from '../AvatarBadgeColor.ts';
import AvatarColor from '../AvatarColor.ts';
import AvatarImageFitType from '../AvatarImageFitType.ts';
import AvatarShape from '../AvatarShape.ts';
import AvatarSize from '../AvatarSize.ts';
import AvatarType from '../AvatarType.ts';
import IllustratedMessageSize from '../IllustratedMessageSize.ts';
import IllustratedMessageType from '../IllustratedMessageType.ts';
import UploaderHttpRequestMethod from '../upload/UploaderHttpRequestMethod.ts';
import StandardDynamicDateRangeKeys from './StandardDynamicDateRangeKeys.ts';

const enumerations = {
  // surfaces and texts
  BackgroundDesign: ['Solid', 'Transparent', 'Translucent'],
  BorderDesign: ['Solid', 'None'],
  /** Whether an empty text shows that it is empty. Auto leaves this to the container. */
  EmptyIndicatorMode: ['On', 'Off', 'Auto'],
  ExpandableTextOverflowMode: ['InPlace', 'Popover'],
  LabelDesign: ['Standard', 'Bold'],
  WrappingType: ['Normal', 'Hyphenated'],
  // biome-ignore format: a list of words
  ScreenSize: [
    'Phone', 'Tablet', 'Desktop',
    'XXSmall', 'XSmall', 'Small', 'Medium', 'Large', 'XLarge', 'XXLarge',
  ],

  // buttons, links and badges
  BadgeAnimationType: ['Full', 'Update', 'None'],
  BadgeState: ['Updated', 'Appear', 'Disappear'],
  BadgeStyle: ['Default', 'Attention'],
  /** Whether other texts label a button, describe it, or both. */
  ButtonAccessibilityType: ['Default', 'Labelled', 'Described', 'Combined'],
  ButtonAccessibleRole: ['Default', 'Link'],
  // biome-ignore format: a list of words
  ButtonType: [
    'Default', 'Accept', 'Reject', 'Emphasized', 'Attention', 'Transparent', 'Unstyled',
    'Critical', 'Negative', 'Success', 'Neutral', 'Back', 'Up',
  ],
  LinkAccessibleRole: { Default: 'default', Button: 'button' },
  MenuButtonMode: ['Regular', 'Split'],
  /** Overlay makes the area that takes a press larger than the text. */
  ReactiveAreaMode: ['Inline', 'Overlay'],

  // pictures
  AvatarBadgeColor,
  AvatarColor,
  AvatarImageFitType,
  AvatarShape,
  AvatarSize,
  AvatarType,
  IllustratedMessageSize,
  IllustratedMessageType,
  ImageMode: ['Image', 'Background'],

  // facts about objects
  DeviationIndicator: ['Up', 'Down', 'None'],
  ObjectHeaderPictureShape: ['Circle', 'Square'],
  ObjectMarkerType: ['Flagged', 'Favorite', 'Draft', 'Locked', 'Unsaved', 'LockedBy', 'UnsavedBy'],
  ObjectMarkerVisibility: ['IconOnly', 'TextOnly', 'IconAndText'],
  RatingIndicatorVisualMode: ['Full', 'Half'],
  Size: ['XS', 'S', 'M', 'L', 'Auto', 'Responsive'],
  ValueColor: ['Neutral', 'Good', 'Critical', 'Error', 'None'],

  // flexible boxes
  FlexAlignContent: ['Start', 'End', 'Center', 'SpaceBetween', 'SpaceAround', 'Stretch', 'Inherit'],
  FlexAlignItems: ['Start', 'End', 'Center', 'Baseline', 'Stretch', 'Inherit'],
  FlexAlignSelf: ['Auto', 'Start', 'End', 'Center', 'Baseline', 'Stretch', 'Inherit'],
  FlexDirection: ['Row', 'Column', 'RowReverse', 'ColumnReverse'],
  FlexJustifyContent: ['Start', 'End', 'Center', 'SpaceBetween', 'SpaceAround', 'Inherit'],
  /** How the items of a flexible box are written: wrapped in elements of their own, or bare. */
  FlexRendertype: ['Div', 'List', 'Bare'],
  FlexWrap: ['NoWrap', 'Wrap', 'WrapReverse'],

  // bars
  BarDesign: ['Auto', 'Header', 'SubHeader', 'Footer'],
  // biome-ignore format: a list of words
  BreadcrumbsSeparatorStyle: [
    'Slash', 'BackSlash', 'DoubleSlash', 'DoubleBackSlash', 'GreaterThan', 'DoubleGreaterThan',
  ],
  /** When room runs out, controls leave a toolbar in the order Disappear, Low, High. */
  OverflowToolbarPriority: ['NeverOverflow', 'High', 'Low', 'Disappear', 'AlwaysOverflow'],
  TitleAlignment: ['None', 'Auto', 'Start', 'Center'],
  ToolbarDesign: ['Auto', 'Transparent', 'Info', 'Solid'],
  ToolbarStyle: ['Standard', 'Clear'],

  // popups and pages
  CarouselScrollMode: ['SinglePage', 'VisiblePages'],
  DialogRoleType: { Dialog: 'dialog', AlertDialog: 'alertdialog' },
  DialogType: ['Standard', 'Message'],
  // biome-ignore format: the spellings with one r mean the same as those with two
  PlacementType: [
    'Auto', 'Top', 'Bottom', 'Left', 'Right', 'Vertical', 'Horizontal',
    'VerticalPreferredTop', 'VerticalPreferredBottom', 'HorizontalPreferredLeft', 'HorizontalPreferredRight',
    'VerticalPreferedTop', 'VerticalPreferedBottom', 'HorizontalPreferedLeft', 'HorizontalPreferedRight',
    'PreferredTopOrFlip', 'PreferredBottomOrFlip', 'PreferredLeftOrFlip', 'PreferredRightOrFlip',
  ],
  SelectDialogInitialFocus: ['List', 'SearchField'],
  SelectionDetailsActionLevel: ['Item', 'List', 'Group'],
  SplitAppMode: ['ShowHideMode', 'StretchCompressMode', 'PopoverMode', 'HideMode'],
  WizardRenderMode: ['Scroll', 'Page'],

  // lists and tables
  ListGrowingDirection: ['Downwards', 'Upwards'],
  ListKeyboardMode: ['Navigation', 'Edit'],
  ListMode: [
    'None',
    'SingleSelect',
    'SingleSelectLeft',
    'SingleSelectMaster',
    'MultiSelect',
    'Delete',
  ],
  ListSeparators: ['All', 'Inner', 'None'],
  ListType: ['Inactive', 'Active', 'Navigation', 'Detail', 'DetailAndActive'],
  MultiSelectMode: ['Default', 'ClearAll', 'SelectAll'],
  PopinDisplay: ['Block', 'Inline', 'WithoutHeader'],
  PopinLayout: ['Block', 'GridSmall', 'GridLarge'],
  Priority: ['High', 'Medium', 'Low', 'None'],
  SortOrder: ['None', 'Ascending', 'Descending'],
  Sticky: ['ColumnHeaders', 'GroupHeaders', 'HeaderToolbar', 'InfoToolbar'],
  SwipeDirection: ['LeftToRight', 'RightToLeft', 'BeginToEnd', 'EndToBegin', 'Both'],

  // tabs and tiles
  FrameType: ['OneByOne', 'TwoByOne', 'OneByHalf', 'TwoByHalf', 'Stretch', 'Auto'],
  GenericTileMode: [
    'ContentMode',
    'HeaderMode',
    'LineMode',
    'ActionMode',
    'ArticleMode',
    'IconMode',
  ],
  GenericTileScope: ['Display', 'Actions', 'ActionMore', 'ActionRemove'],
  IconTabDensityMode: ['Cozy', 'Compact', 'Inherit'],
  IconTabDesign: ['Vertical', 'Horizontal'],
  IconTabFilterInteractionMode: ['Auto', 'Select'],
  LoadState: ['Loading', 'Loaded', 'Failed', 'Disabled'],
  StandardTileType: ['Create', 'Monitor', 'None'],
  TabsOverflowMode: ['End', 'StartAndEnd'],
  TileSizeBehavior: ['Responsive', 'Small'],

  // inputs and calendars
  InputTextFormatMode: ['Value', 'Key', 'ValueKey', 'KeyValue'],
  InputType: ['Text', 'Email', 'Number', 'Password', 'Tel', 'Url'],
  PlanningCalendarStickyMode: ['None', 'All', 'NavBarAndColHeaders'],
  SelectListKeyboardNavigationMode: ['None', 'Delimited'],
  SelectType: ['Default', 'IconOnly'],
  SinglePlanningCalendarSelectionMode: ['SingleSelect', 'MultiSelect'],
  StandardDynamicDateRangeKeys,
  /** Whether a step is added to the value, or leads to the next multiple of the step. */
  StepInputStepMode: ['Addition', 'Multiple'],
  StringFilterOperator: ['Equals', 'Contains', 'StartsWith', 'AnyWordStartsWith'],
  SwitchType: ['Default', 'AcceptReject'],
  TimePickerMaskMode: ['On', 'Enforce', 'Off'],
  TokenizerRenderMode: ['Loose', 'Narrow'],

  // uploads and personal settings
  ResetAllMode: ['Default', 'ServiceDefault', 'ServiceReset'],
  SharingMode: { Public: 'public', Private: 'private' },
  UploadSetwithTableActionPlaceHolder: [
    'VariantManagementPlaceholder',
    'PersonalizationSettingsPlaceholder',
    'UploadButtonPlaceholder',
    'CloudFilePickerButtonPlaceholder',
  ],
  UploadState: ['Complete', 'Error', 'Ready', 'Uploading'],
  UploadType: ['Cloud', 'Native'],

  plugins: { CopyPreference: ['Full', 'Cells'], ContextMenuScope: ['Default', 'Selection'] },
  semantic: { SemanticRuleSetType: ['Classic', 'Optimized'] },
  table: {
    columnmenu: {
      Category: ['Sort', 'Filter', 'Group', 'Aggregate', 'Generic'],
      QuickActionContentSize: ['L', 'S'],
    },
  },
  upload: { UploaderHttpRequestMethod },
} as const;

export default enumerations;
