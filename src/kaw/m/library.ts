/** The library of mobile controls: the enumerations of their properties, and the helpers they share. */
import type { ValueOf } from '../base/util/enumOf.ts';
import { DataType } from '../ui/base/DataType.ts';
import cssTypes from '../ui/core/cssTypes.ts';
import declareLibrary from '../ui/core/lib/declareLibrary.ts';
import ImageHelper from './ImageHelper.ts';
import BackgroundHelper from './library/BackgroundHelper.ts';
import closeKeyboard from './library/closeKeyboard.ts';
import enumerations from './library/enumerations.ts';
import firstLocale from './library/firstLocale.ts';
import getScrollDelegate from './library/getScrollDelegate.ts';
import InputODataSuggestProvider from './library/InputODataSuggestProvider.ts';
import touch from './library/touch.ts';
import URLHelper from './library/URLHelper.ts';

/**
 * Modules that importing the library doesn't load; the loop at the end registers each name with
 * lazyRequire.
 */
const LAZY_NAMES = [
  'kaw.m.DynamicDate',
  'kaw.m.MessageToast',
  'kaw.m.routing.RouteMatchedHandler',
  'kaw.m.routing.Router',
  'kaw.m.routing.Target',
  'kaw.m.routing.TargetHandler',
  'kaw.m.routing.Targets',
];

/**
 * Checks the form of a theme parameter's name, not whether the theme has it. At least one word
 * character must follow the prefix: "kawText" and "_kawText" pass, while "kaw" and "kaw-text"
 * fail.
 */
const PARAMETER_NAME = /^_?kaw\w+$/;

/**
 * The type listed here by name is created further down with DataType.createType, so the two
 * spellings have to agree.
 */
const settings = {
  name: 'kaw.m',
  types: ['kaw.m.ValueCSSColor'],
  interfaces: [
    'kaw.m.IBadge',
    'kaw.m.IBar',
    'kaw.m.IconTab',
    'kaw.m.IMenuItem',
    'kaw.m.IOverflowToolbarContent',
    'kaw.m.IOverflowToolbarFlexibleContent',
    'kaw.m.IScale',
    'kaw.m.ITableItem',
    'kaw.m.IToolbarInteractiveControl',
    'kaw.m.IToolHeader',
  ],
  noLibraryCSS: true,
};

/**
 * Kept under a name of its own because isValueColor reads the enumerations from it.
 */
const declared = declareLibrary(settings, enumerations);

/**
 * Object.assign writes into the declared object and returns it, so both constants refer to one
 * object, and a member here that shared a name with an enumeration would replace it. The literal
 * is evaluated on import, which is when both applyFormFactor calls run and may put their class on
 * the root element. Their results are stored as plain booleans, so a later change of the URL
 * doesn't alter them.
 */
const library = Object.assign(declared, {
  /** The size of 1 rem. */
  BaseFontSize: '16px',
  /** Widths in pixels, by the lower-case names of `ScreenSize`. */
  ScreenSizes: {
    phone: 240,
    tablet: 600,
    desktop: 1024,
    xxsmall: 240,
    xsmall: 320,
    small: 480,
    medium: 560,
    large: 768,
    xlarge: 960,
    xxlarge: 1120,
  },
  /** A colour of CSS, a `ValueColor`, or the name of a theme parameter. */
  ValueCSSColor: DataType.createType('kaw.m.ValueCSSColor', { isValid: isValueColor }, 'string'),

  _bSizeCompact: applyFormFactor('compact', 'kawUiSizeCompact'),
  _bSizeCondensed: applyFormFactor('condensed', 'kawUiSizeCondensed'),

  BackgroundHelper,
  ImageHelper,
  InputODataSuggestProvider,
  URLHelper,
  closeKeyboard,
  getInvalidDate: (): null => null,
  getScrollDelegate,
  touch,
  ...firstLocale,
});
export default library;

/**
 * These types are derived from the enumeration objects of the same names, so a value added to or
 * removed from an enumeration changes its type as well. They exist for the compiler alone and add
 * nothing at runtime.
 */
export type AvatarBadgeColor = ValueOf<typeof library.AvatarBadgeColor>;
export type AvatarColor = ValueOf<typeof library.AvatarColor>;
export type AvatarImageFitType = ValueOf<typeof library.AvatarImageFitType>;
export type AvatarShape = ValueOf<typeof library.AvatarShape>;
export type AvatarSize = ValueOf<typeof library.AvatarSize>;
export type AvatarType = ValueOf<typeof library.AvatarType>;
export type BackgroundDesign = ValueOf<typeof library.BackgroundDesign>;
export type BadgeAnimationType = ValueOf<typeof library.BadgeAnimationType>;
export type BadgeState = ValueOf<typeof library.BadgeState>;
export type BadgeStyle = ValueOf<typeof library.BadgeStyle>;
export type ButtonAccessibilityType = ValueOf<typeof library.ButtonAccessibilityType>;
export type ButtonType = ValueOf<typeof library.ButtonType>;
export type DeviationIndicator = ValueOf<typeof library.DeviationIndicator>;
export type EmptyIndicatorMode = ValueOf<typeof library.EmptyIndicatorMode>;
export type FrameType = ValueOf<typeof library.FrameType>;
export type GenericTileMode = ValueOf<typeof library.GenericTileMode>;
export type GenericTileScope = ValueOf<typeof library.GenericTileScope>;
export type IllustratedMessageSize = ValueOf<typeof library.IllustratedMessageSize>;
export type IllustratedMessageType = ValueOf<typeof library.IllustratedMessageType>;
export type ListMode = ValueOf<typeof library.ListMode>;
export type ListSeparators = ValueOf<typeof library.ListSeparators>;
export type ListType = ValueOf<typeof library.ListType>;
export type MultiSelectMode = ValueOf<typeof library.MultiSelectMode>;
export type ObjectMarkerType = ValueOf<typeof library.ObjectMarkerType>;
export type ObjectMarkerVisibility = ValueOf<typeof library.ObjectMarkerVisibility>;
export type OverflowToolbarPriority = ValueOf<typeof library.OverflowToolbarPriority>;
export type PlacementType = ValueOf<typeof library.PlacementType>;
export type Priority = ValueOf<typeof library.Priority>;
export type LoadState = ValueOf<typeof library.LoadState>;
export type Sticky = ValueOf<typeof library.Sticky>;
export type SwipeDirection = ValueOf<typeof library.SwipeDirection>;
export type ToolbarDesign = ValueOf<typeof library.ToolbarDesign>;
export type ValueColor = ValueOf<typeof library.ValueColor>;

// Runs once, on import, and needs the global kaw.ui to be there by then.
for (const name of LAZY_NAMES) {
  kaw.ui.lazyRequire(name);
}

/**
 * Accepts a value as soon as one of three tests passes. The lookup takes own keys alone, so an
 * inherited name such as "toString" doesn't count as a ValueColor.
 */
function isValueColor(value: string): boolean {
  return (
    Object.hasOwn(declared.ValueColor, value) ||
    cssTypes.isColor(value) ||
    PARAMETER_NAME.test(value)
  );
}

/** Answers whether the URL of the page asks for that form factor, which is then in force. */
function applyFormFactor(name: string, styleClass: string): boolean {
  // A case-sensitive text search in the query string. With "?kaw-ui-xx-formfactor=condensed", the
  // call for compact answers false and adds no class, while the call for condensed answers true
  // and adds kawUiSizeCondensed.
  const isAsked = window.location.search.includes(`kaw-ui-xx-formfactor=${name}`);
  if (isAsked) {
    document.documentElement.classList.add(styleClass);
  }
  return isAsked;
}
