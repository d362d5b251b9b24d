/**
 * The drawing of each icon. A name with a "/" belongs to another collection than the standard one.
 * New icons go to the end: the place in this list decides on the character that shows the icon.
 */
export const drawings: Record<string, string> = {
  // what a control adds by hand has the first character
  add: 'plus-lg',

  // actions
  'action-settings': 'gear',
  'add-filter': 'funnel',
  'clear-all': 'x-square',
  copy: 'copy',
  decline: 'x-lg',
  less: 'dash-lg',
  move: 'arrows-move',
  'nav-back': 'chevron-left',
  overflow: 'three-dots',
  search: 'search',
  'zoom-in': 'zoom-in',
  'zoom-out': 'zoom-out',
  'full-screen': 'fullscreen',
  'exit-full-screen': 'fullscreen-exit',
  'expand-all': 'arrows-expand',
  'collapse-all': 'arrows-collapse',
  'sys-add': 'plus-circle',
  'sys-minus': 'dash-circle',
  overlay: 'plus-circle-dotted',
  'drill-down': 'chevron-double-down',
  process: 'chevron-double-right',
  'media-play': 'play-fill',
  'media-pause': 'pause-fill',
  'trovel/context-menu': 'three-dots-vertical',

  // arrows
  'arrow-left': 'arrow-left',
  'arrow-right': 'arrow-right',
  'arrow-top': 'arrow-up',
  'arrow-bottom': 'arrow-down',
  'arrow-down': 'arrow-down',
  'navigation-left-arrow': 'caret-left-fill',
  'navigation-right-arrow': 'caret-right-fill',
  'navigation-up-arrow': 'caret-up-fill',
  'navigation-down-arrow': 'caret-down-fill',
  'slim-arrow-left': 'chevron-left',
  'slim-arrow-right': 'chevron-right',
  'slim-arrow-up': 'chevron-up',
  'slim-arrow-down': 'chevron-down',
  'pull-down': 'chevron-down',
  step: 'chevron-bar-right',
  up: 'caret-up-fill',
  down: 'caret-down-fill',

  // states
  alert: 'exclamation-triangle',
  error: 'exclamation-octagon',
  information: 'info-circle',
  'status-critical': 'exclamation-diamond',
  'message-error': 'x-circle',
  'message-warning': 'exclamation-triangle-fill',
  'message-success': 'check-circle',
  'message-information': 'info-circle-fill',
  'sys-enter': 'check-circle',
  'sys-enter-2': 'check-circle-fill',
  'circle-task': 'circle',
  'circle-task-2': 'circle-fill',
  pending: 'hourglass-split',
  notification: 'bell',
  hint: 'lightbulb',
  question: 'question-circle',
  locked: 'lock',
  favorite: 'star-fill',
  unfavorite: 'star',
  'offsite-work': 'suitcase-lg',

  // time
  'appointment-2': 'calendar3',
  'date-time': 'calendar2-week',
  'check-availability': 'calendar2-check',
  present: 'clock',
  history: 'clock-history',

  // people and messages
  person: 'person-fill',
  call: 'telephone',
  video: 'camera-video',
  email: 'envelope',
  discussion: 'chat-left-text',
  'TrovelInAppSymbols/icon-quorvel': 'chat-dots-fill',

  // data and its views
  'activity-items': 'list-check',
  legend: 'list-ul',
  'table-chart': 'table',
  'screen-split-two': 'layout-split',
  product: 'box-seam',
  'folder-full': 'folder-fill',

  // what lists and fields offer
  accept: 'check-lg',
  edit: 'pencil',
  delete: 'trash3',
  'value-help': 'window-stack',

  // files
  document: 'file-earmark',
  'document-archive': 'file-earmark-zip',
  'document-audio': 'file-earmark-music',
  'document-code': 'file-earmark-code',
  'document-image': 'file-earmark-image',
  'document-pdf': 'filetype-pdf',
  'document-slides': 'file-earmark-slides',
  'document-table': 'file-earmark-spreadsheet',
  'document-text': 'file-earmark-text',
  'document-video': 'file-earmark-play',

  // markers
  flag: 'flag-fill',

  // subjects of cards
  calendar: 'calendar3',
  cart: 'cart3',

  // tools of pictures
  'chain-link': 'link-45deg',
  resize: 'aspect-ratio',

  // notes
  'thumb-up': 'hand-thumbs-up',
  'thumb-down': 'hand-thumbs-down',
  tags: 'tags',
  attachment: 'paperclip',
  home: 'house',

  // edits of pictures
  crop: 'crop',
  'flip-horizontal': 'symmetry-vertical',
  'flip-vertical': 'symmetry-horizontal',
  palette: 'palette',
  percent: 'percent',
  picture: 'image',
  transform: 'bounding-box-circles',
  undo: 'arrow-counterclockwise',

  // what is kept or shared
  save: 'floppy',
  'image-viewer': 'card-image',
  'ui-notifications': 'card-text',
};

/** Clocks, check marks and the like look the same wherever the text begins. */
export const unmirrored = new Set([
  'accept',
  'chain-link',
  'check-availability',
  'document-audio',
  'document-code',
  'document-pdf',
  'document-video',
  'history',
  'media-pause',
  'media-play',
  'message-success',
  'present',
  'question',
  'search',
  'sys-enter',
  'sys-enter-2',
  'flip-horizontal',
  'flip-vertical',
  'percent',
  'zoom-in',
  'zoom-out',
]);
