/** The settings and events of a generic tile. */

const text = { type: 'string', defaultValue: '' };
const uri = { type: 'kaw.ui.core.URI', defaultValue: '' };

const genericTileMetadata = {
  library: 'kaw.m',
  properties: {
    mode: { type: 'kaw.m.GenericTileMode', defaultValue: 'ContentMode' },
    /** Auto becomes OneByOne with the next rendering. */
    frameType: { type: 'kaw.m.FrameType', defaultValue: 'OneByOne' },
    state: { type: 'kaw.m.LoadState', defaultValue: 'Loaded' },
    /** Which of the buttons for personalisation are shown. */
    scope: { type: 'kaw.m.GenericTileScope', defaultValue: 'Display' },
    sizeBehavior: { type: 'kaw.m.TileSizeBehavior', defaultValue: 'Responsive' },
    header: text,
    subheader: text,
    headerImage: uri,
    imageDescription: text,
    backgroundImage: uri,
    appShortcut: text,
    systemInfo: text,
    /** What the tile stands for. An article gets a button that opens it. */
    url: uri,
    navigationButtonText: text,
    /** Behind the icon of an icon tile: a colour of CSS, or the name of a theme parameter. */
    backgroundColor: text,
    tileIcon: uri,
    iconLoaded: { type: 'boolean', defaultValue: true },
    /** Its first three characters stand in for the icon, in the frame TwoByHalf. */
    tileBadge: text,
    /** Screen readers say these after and before the tile's own texts. */
    additionalTooltip: text,
    ariaLabel: text,
  },
  defaultAggregation: 'tileContent',
  aggregations: {
    tileContent: { type: 'kaw.m.TileContent', singularName: 'tileContent', bindable: true },
    linkTileContents: { type: 'kaw.m.LinkTileContent', singularName: 'linkTileContent' },
    /** Shown in ActionMode. */
    actionButtons: { type: 'kaw.m.Button', singularName: 'actionButton', bindable: true },
    badge: { type: 'kaw.m.GenericTileBadge', multiple: false },
    _parts: { type: 'kaw.ui.core.Control', visibility: 'hidden' as const },
  },
  events: {
    /** The action is "Press", "Remove" or "More". A menu or a popover can open at `domRef`. */
    press: { parameters: { scope: 'kaw.m.GenericTileScope', action: 'string', domRef: 'object' } },
  },
};

export default genericTileMetadata;
