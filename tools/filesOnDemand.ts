/**
 * What goes into which built file. A library, a model, an engine or a family of controls that cards do
 * not need at their start gets a file of its own, which the loader fetches when somebody first asks for
 * a module that lies there. All other modules that cards run are in `runtime.js`.
 *
 * The longest path that a module lies below says where it goes. Outside packages follow those who
 * import them.
 */

export interface FileOnDemand {
  /** Paths outside the file's own folder whose modules come with it. */
  brings?: string[];
  /** Other files on demand whose modules its own import: who loads this one waits for those too. */
  needs?: string[];
}

export type FilesOnDemand = Record<string, FileOnDemand>;

/** The controls that each draw a chart type of the classic engine. */
const LEGACY_CHARTS = [
  ...['Area', 'Area100', 'Bar', 'Bubble', 'Bullet', 'Column', 'Combination', 'Donut', 'DualBar'],
  ...['DualColumn', 'DualCombination', 'DualLine', 'DualStackedColumn', 'DualStackedColumn100'],
  ...['Heatmap', 'HorizontalArea', 'HorizontalArea100', 'Line', 'Pie', 'Scatter', 'StackedColumn'],
  ...['StackedColumn100', 'TimeBubble', 'Treemap'],
];

export const filesOnDemand: FilesOnDemand = {
  'kaw/suite/ui/commons': {},
  'kaw/suite/ui/commons/calculationbuilder': {
    brings: [
      ...['', 'Expression', 'ExpressionRenderer', 'Function', 'Group', 'Input', 'InputRenderer'],
      ...['Item', 'Renderer', 'ValidationResult', 'Variable'],
    ].map((name) => `kaw/suite/ui/commons/CalculationBuilder${name}`),
    needs: ['kaw/suite/ui/commons', 'kaw/suite/ui/commons/shared', 'kaw/ui/dom/interactions'],
  },
  'kaw/suite/ui/commons/collaboration': {
    brings: ['kaw/suite/ui/commons/windowmessages'],
    needs: ['kaw/suite/ui/commons'],
  },
  'kaw/suite/ui/commons/containers': {
    brings: [
      ...['', 'Content', 'ToolbarPlaceholder'].flatMap((part) => [
        `kaw/suite/ui/commons/ChartContainer${part}`,
        `kaw/suite/ui/commons/ChartContainer${part}Renderer`,
      ]),
      'kaw/suite/ui/commons/HeaderContainer',
      'kaw/suite/ui/commons/HeaderContainerRenderer',
    ],
    needs: ['kaw/suite/ui/commons', 'kaw/suite/ui/commons/shared'],
  },
  'kaw/suite/ui/commons/daterange': {
    brings: [
      ...['Scroller', 'Slider', 'SliderInternal'].flatMap((part) => [
        `kaw/suite/ui/commons/DateRange${part}`,
        `kaw/suite/ui/commons/DateRange${part}Renderer`,
      ]),
      'kaw/suite/ui/commons/util/DateRangeUtils',
    ],
    needs: ['kaw/suite/ui/commons', 'kaw/ui/commons'],
  },
  'kaw/suite/ui/commons/feeds': {
    brings: [
      ...['FeedItem', 'FeedItemHeader', 'FeedItemHeaderRenderer', 'FeedTile', 'FeedTileRenderer'],
      ...['util/FeedAggregator', 'util/FeedItemUtils'],
    ].map((name) => `kaw/suite/ui/commons/${name}`),
    needs: ['kaw/suite/ui/commons'],
  },
  'kaw/suite/ui/commons/filepicker': {
    brings: ['kaw/suite/ui/commons/CloudFileInfo', 'kaw/suite/ui/commons/CloudFilePicker'],
    needs: ['kaw/suite/ui/commons', 'kaw/ui/model/odata/v4'],
  },
  'kaw/suite/ui/commons/imageeditor': {
    needs: ['kaw/suite/ui/commons', 'kaw/suite/ui/commons/shared', 'kaw/ui/dom/interactions'],
  },
  'kaw/suite/ui/commons/navigation': {
    brings: [
      ...['CountingNavigationItem', 'SplitButton', 'SplitButtonRenderer', 'VerticalNavigationBar'],
      ...['VerticalNavigationBarRenderer', 'util/RenderUtils'],
    ].map((name) => `kaw/suite/ui/commons/${name}`),
    needs: ['kaw/suite/ui/commons', 'kaw/ui/commons'],
  },
  'kaw/suite/ui/commons/networkgraph': {
    needs: ['kaw/suite/ui/commons', 'kaw/suite/ui/commons/shared'],
  },
  'kaw/suite/ui/commons/notetaker': {
    brings: ['', 'Card', 'Feeder'].flatMap((part) => [
      `kaw/suite/ui/commons/NoteTaker${part}`,
      `kaw/suite/ui/commons/NoteTaker${part}Renderer`,
    ]),
    needs: ['kaw/suite/ui/commons', 'kaw/ui/commons'],
  },
  'kaw/suite/ui/commons/processflow': {
    brings: [
      'kaw/suite/ui/commons/AriaProperties',
      ...['', 'Item', 'ItemRenderer', 'Renderer'].map(
        (part) => `kaw/suite/ui/commons/MicroProcessFlow${part}`,
      ),
      ...['', 'Connection', 'ConnectionLabel', 'LaneHeader', 'Node'].flatMap((part) => [
        `kaw/suite/ui/commons/ProcessFlow${part}`,
        `kaw/suite/ui/commons/ProcessFlow${part}Renderer`,
      ]),
    ],
    needs: ['kaw/suite/ui/commons'],
  },
  'kaw/suite/ui/commons/statusindicator': { needs: ['kaw/suite/ui/commons'] },
  'kaw/suite/ui/commons/taccount': {
    needs: ['kaw/suite/ui/commons', 'kaw/suite/ui/commons/shared', 'kaw/ui/dom/interactions'],
  },
  'kaw/suite/ui/commons/targetfilter': {
    brings: ['', 'Column', 'MeasureColumn', 'Renderer'].map(
      (part) => `kaw/suite/ui/commons/TargetFilter${part}`,
    ),
    needs: ['kaw/suite/ui/commons'],
  },
  'kaw/suite/ui/commons/tiles': {
    brings: [
      ...['BulletChart', 'BulletChartData', 'ColumnData', 'ColumnMicroChart'],
      ...['ColumnMicroChartLabel', 'ComparisonChart', 'ComparisonData', 'DeltaMicroChart'],
      ...['DynamicContainer', 'GenericTile', 'HarveyBallMicroChart', 'HarveyBallMicroChartItem'],
      ...['MicroAreaChart', 'MicroAreaChartItem', 'MicroAreaChartLabel', 'MicroAreaChartPoint'],
      ...['NewsContent', 'NumericContent', 'TileContent', 'VunContent'],
      ...[
        ...['ChartTile', 'GenericTile2X2', 'InfoTile', 'KpiTile', 'LaunchTile'],
        ...['MonitoringContent', 'MonitoringTile', 'NumericTile', 'TileContent2X2'],
      ].flatMap((name) => [name, `${name}Renderer`]),
    ].map((name) => `kaw/suite/ui/commons/${name}`),
    needs: ['kaw/suite/ui/commons'],
  },
  'kaw/suite/ui/commons/viewrepeater': {
    brings: ['RepeaterViewConfiguration', 'ViewRepeater'].flatMap((name) => [
      `kaw/suite/ui/commons/${name}`,
      `kaw/suite/ui/commons/${name}Renderer`,
    ]),
    needs: ['kaw/suite/ui/commons', 'kaw/ui/commons', 'kaw/ui/commons/repeater'],
  },
  // what several families of business controls share
  'kaw/suite/ui/commons/shared': {
    brings: [
      'kaw/suite/ui/commons/ControlProxy',
      'kaw/suite/ui/commons/Utils',
      'kaw/suite/ui/commons/util/FullScreenLayer',
      'kaw/suite/ui/commons/util/FullScreenUtil',
    ],
    needs: ['kaw/suite/ui/commons'],
  },
  'kaw/suite/ui/commons/things': {
    brings: [
      'kaw/suite/ui/commons/HeaderCellItem',
      ...[
        ...['BusinessCard', 'FacetOverview', 'HeaderCell', 'LinkActionSheet', 'PictureZoomIn'],
        ...['ThingCollection', 'UnifiedThingGroup', 'UnifiedThingInspector'],
      ].flatMap((name) => [`kaw/suite/ui/commons/${name}`, `kaw/suite/ui/commons/${name}Renderer`]),
    ],
    needs: ['kaw/suite/ui/commons'],
  },
  'kaw/ui/commons': {},
  'kaw/ui/commons/ColorPicker': { needs: ['kaw/ui/commons'] },
  'kaw/ui/commons/repeater': {
    brings: [
      ...['RowRepeater', 'RowRepeaterFilter', 'RowRepeaterRenderer', 'RowRepeaterSorter'],
      ...['SegmentedButton', 'SegmentedButtonRenderer'],
    ].map((name) => `kaw/ui/commons/${name}`),
    needs: ['kaw/ui/commons'],
  },
  'kaw/ui/dom/interactions': {},
  'kaw/ui/integration/thirdparty': { brings: ['kaw/ui/integration/cards/adaptivecards'] },
  'kaw/ui/model/odata/v2': {
    brings: [
      'kaw/ui/model/odata/MessageScope',
      'kaw/ui/model/odata/ODataMessageParser',
      'kaw/ui/model/odata/ODataMetadata',
      'kaw/ui/model/odata/ODataMetaModel',
    ],
  },
  'kaw/ui/model/odata/v4': {
    brings: ['Boolean', 'Byte', 'Decimal', 'Guid', 'Int16', 'Int32', 'SByte', 'String'].map(
      (type) => `kaw/ui/model/odata/type/${type}`,
    ),
  },
  // the engines that lay out network graphs
  'kaw/ui/thirdparty/forceSimulation': {},
  'kaw/ui/thirdparty/layeredEngine': {},
  'kaw/viz': { brings: ['kaw/bi', 'kaw/common'] },
  'kaw/viz/classic': { needs: ['kaw/viz'] },
  'kaw/viz/controls': {
    brings: ['kaw/viz/zt5/VizContainer', 'kaw/viz/zt5/vizContainer'],
    needs: [
      'kaw/viz',
      'kaw/viz/classic',
      'kaw/ui/dom/interactions',
      'kaw/ui/commons',
      'kaw/ui/commons/ColorPicker',
    ],
  },
  'kaw/viz/zt5/core': {
    brings: [
      'kaw/viz/zt5/types',
      ...LEGACY_CHARTS.flatMap((name) => [`kaw/viz/zt5/${name}`, `kaw/viz/zt5/${name}Renderer`]),
    ],
    needs: ['kaw/viz'],
  },
};

/** Modules that cards need at their start, although they lie in the folder of a file on demand. */
const inRuntime = ['kaw/ui/model/odata/v4/lib/BatchSerializer'];

export const RUNTIME = 'runtime';

/** What no card of the common types runs; `modulesOfCards` finds that out. */
export const PAGES = 'kaw/pages';
const PAGES_OF_CHARTS = 'kaw/viz/pages';

/** The files that cards wait for, and where the rest of each goes. */
const SPLIT = new Map([
  [RUNTIME, PAGES],
  ['kaw/viz', PAGES_OF_CHARTS],
]);

/** The module that holds a file's content, by which the loader asks for it. */
export function bundleName(file: string): string {
  return `${file}/library-preload`;
}

/** The file that holds what lies below each path. */
export function pathsOf(files: FilesOnDemand): Map<string, string> {
  return new Map(
    Object.entries(files).flatMap(([file, { brings = [] }]) =>
      [file, ...brings].map((path): [string, string] => [path, file]),
    ),
  );
}

/** The file of a module, or of a style sheet. */
export function fileOfPath(name: string, files = filesOnDemand): string {
  const paths = pathsOf(files);

  for (let path = name; path; path = path.slice(0, Math.max(path.lastIndexOf('/'), 0))) {
    const file = inRuntime.includes(path) ? RUNTIME : paths.get(path);
    if (file) {
      return file;
    }
  }
  return RUNTIME;
}

interface Importing {
  name: string;
  dependencies: string[];
}

/**
 * The file of each module: a path of the table, the name of an outside package that has a file to
 * itself, or the runtime. The modules come in the order of their dependencies.
 */
export function assignFiles(modules: Importing[], files: FilesOnDemand): Map<string, string> {
  const assigned = new Map<string, string>();
  const users = new Map<string, string[]>();

  // who imports a package comes before it
  for (const { name, dependencies } of modules.toReversed()) {
    const file = name.startsWith('kaw/')
      ? fileOfPath(name, files)
      : fileOfPackage(name, users.get(name)!, files);

    assigned.set(name, file);
    for (const dependency of dependencies) {
      users.set(dependency, [...(users.get(dependency) ?? []), file]);
    }
  }
  return assigned;
}

/** Moves the modules that cards do not run into files of their own; answers the files that have changed. */
export function splitFiles(fileOf: Map<string, string>, ofCards: ReadonlySet<string>): Set<string> {
  for (const [name, file] of fileOf) {
    if (!ofCards.has(name)) {
      fileOf.set(name, SPLIT.get(file) ?? file);
    }
  }
  return new Set([...SPLIT].flat());
}

export function isSplitOff(file: string): boolean {
  return [...SPLIT.values()].includes(file);
}

/** A package joins the one file that all its users load anyway; else it has a file to itself. */
function fileOfPackage(name: string, users: string[], files: FilesOnDemand): string {
  const loads = (user: string, file: string) => user === file || mayImport(user, file, files);
  return users.find((file) => users.every((user) => loads(user, file))) ?? name;
}

/** Whoever loads a file would load the other one with it, and a card would pay for that. */
export function refuseUndeclaredImports(modules: Importing[], files: FilesOnDemand): void {
  const fileOf = assignFiles(modules, files);

  for (const user of modules) {
    for (const name of user.dependencies) {
      const [from, to] = [fileOf.get(user.name)!, fileOf.get(name)!];
      if (!mayImport(from, to, files)) {
        throw new Error(
          `${user.name} imports ${name}, but ${to} is a file on demand that ${from} does not declare`,
        );
      }
    }
  }
}

/** Whether the modules of one file may import those of another. */
export function mayImport(user: string, file: string, files: FilesOnDemand): boolean {
  return (
    user === file ||
    file === RUNTIME ||
    // a package with a file to itself
    (user !== RUNTIME && !files[file]) ||
    !!files[user]?.needs?.includes(file)
  );
}
