/** What the role of a feed means to the scales: the type of its scale, and that scale's role. */

type RoleTable = Readonly<Record<string, string | undefined>>;

/**
 * Looked up by a feed's role. ScaleManager uses a type as the key into ScaleRepository, and hands
 * on the customer's palette only if the type contains "color": "colorScale" does, while
 * "quantizeScale" for "mark.quantizeColor" does not.
 */
const TO_OLD_SCALETYPE: RoleTable = {
  'play.field': 'playScale',
  'frame.data': 'frameScale',
  'trellis.columnCategory': 'categoryScale',
  'trellis.rowCategory': 'categoryScale',
  'layout.category': 'categoryScale',
  'layout.secondCategory': 'categoryScale',
  'layout.value': 'valueScale',
  'layout.secondValue': 'valueScale',
  'layout.tree': undefined,
  'layout.time': 'timeScale',
  'layout.mekko': 'mekkoScale',
  'layout.mekkoCategory': 'mekkoScale',
  'mark.color': 'colorScale',
  'mark.shape': 'shapeScale',
  'mark.size': 'valueScale',
  'mark.target': 'valueScale',
  'mark.forecast': 'valueScale',
  'mark.quantizeColor': 'quantizeScale',
  'mark.pattern': 'patternScale',
  'mark.waterfallType': 'waterfallScale',
};

/**
 * The role does not follow from the type: "mark.size", "mark.target" and "mark.forecast" share
 * "valueScale", yet the first has the role "mark" and the other two "layout". "layout.tree" reads
 * as undefined in both tables.
 */
const TO_OLD_SCALEROLE: RoleTable = {
  'play.field': 'play',
  'frame.data': 'frame',
  'trellis.columnCategory': 'trellisColumn',
  'trellis.rowCategory': 'trellisRow',
  'layout.category': 'layout',
  'layout.secondCategory': 'layout',
  'layout.value': 'layout',
  'layout.secondValue': 'layout',
  'layout.time': 'layout',
  'layout.mekko': 'layout',
  'layout.mekkoCategory': 'layout',
  'mark.color': 'mark',
  'mark.shape': 'mark',
  'mark.size': 'mark',
  'mark.target': 'layout',
  'mark.forecast': 'layout',
  'mark.quantizeColor': 'mark',
  'mark.pattern': 'mark',
  'mark.waterfallType': 'waterfallScale',
};

/**
 * ScaleManager passes this object to each role function, and RoleTypeMap takes its parameter type
 * from it.
 */
const ScaleMapping = { TO_OLD_SCALETYPE, TO_OLD_SCALEROLE };

export default ScaleMapping;
