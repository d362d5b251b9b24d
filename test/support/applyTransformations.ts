/**
 * What a service does with `$apply`: each transformation turns a sequence of rows into another. Written from the
 * standard on data aggregation, and on what its extension for hierarchies adds.
 */
import { inOrder, matches, type Row, readPath, splitOutside } from './odataExpressions.ts';

/** How rows form a tree. */
export interface Hierarchy {
  node: string;
  /** The node of the parent; nothing for a root. */
  parentOf(row: Row): unknown;
}

export interface Service {
  /** By the text that names it in a request: "$root/Nodes,Tree,ID". */
  hierarchies: Record<string, Hierarchy>;
}

type Rows = Row[];

/**
 * Each transformation works on what the one before it gave, so `filter(...)/top(2)` and
 * `top(2)/filter(...)` can differ.
 */
export function apply(rows: Rows, sequence: string, service: Service): Rows {
  return splitOutside(sequence, '/').reduce((input, text) => transform(input, text, service), rows);
}

function transform(rows: Rows, text: string, service: Service): Rows {
  // `top(2)` gives the name `top` and the inner text `2`. A text of another form leaves the name
  // empty and ends in the error below.
  const [, name = '', inner = ''] = /^([\w.]+)(?:\((.*)\))?$/s.exec(text) ?? [];
  const parameters = splitOutside(inner, ',');

  switch (name) {
    case 'identity':
      return rows;
    case 'filter':
      return rows.filter((row) => matches(row, inner));
    case 'search':
      return rows.filter((row) =>
        Object.values(row).some((value) => String(value).includes(inner)),
      );
    case 'orderby':
      return inOrder(rows, inner);
    case 'skip':
      return rows.slice(Number(inner));
    case 'top':
      return rows.slice(0, Number(inner));
    case 'concat':
      if (parameters.length < 2) {
        throw new Error(`Too few sequences: ${text}`);
      }
      // Each sequence starts from the same input, so a row can come out more than once.
      return parameters.flatMap((sequence) => apply(rows, sequence, service));
    case 'aggregate':
      return [aggregate(rows, parameters)];
    case 'groupby':
      return group(rows, parameters, service);
    case 'ancestors':
    case 'descendants':
      return findRelatives(rows, name, parameters, service);
    case 'com.kaw.vocabularies.Hierarchy.v1.TopLevels':
      return topLevels(rows, parameters, service);
    default:
      throw new Error(`Not a transformation: ${text}`);
  }
}

// data aggregation

const compare = (a: any, b: any) => (a < b ? -1 : Number(a > b));

/**
 * `aggregate` takes out nulls before and doesn't call these without values, so the average of 2,
 * null and 4 is 3.
 */
const METHODS: Record<string, (values: any[]) => unknown> = {
  sum: (values) => values.reduce((sum, value) => sum + Number(value), 0),
  min: (values) => [...values].sort(compare)[0],
  max: (values) => [...values].sort(compare).at(-1),
  average: (values) => (METHODS.sum!(values) as number) / values.length,
  countdistinct: (values) => new Set(values).size,
};

function aggregate(rows: Rows, expressions: string[]): Row {
  return Object.fromEntries(
    expressions.map((expression) => {
      // `Price with sum as Total` gives the path `Price`, the method `sum` and the alias `Total`;
      // without `as`, the path itself names the result.
      const [, path, method, alias = path] =
        /^([$\w/]+)(?: with (\w+))?(?: as (\w+))?$/.exec(expression) ?? [];
      if (!path) {
        throw new Error(`Not an aggregate expression: ${expression}`);
      }
      if (path === '$count') {
        return [alias, rows.length];
      }
      const values = rows.map((row) => readPath(row, path)).filter((value) => value !== null);
      // Null is a value that doesn't count; undefined is taken for a property that the rows lack.
      if (values.includes(undefined)) {
        throw new Error(`Not in the input: ${path}`);
      }
      return [alias, values.length === 0 ? null : combine(values, method)];
    }),
  );
}

/** Without method the service decides: it adds numbers, and knows a unit only where all have the same. */
function combine(values: any[], method: string | undefined): unknown {
  if (method) {
    return METHODS[method]!(values);
  }
  if (typeof values[0] === 'number') {
    return METHODS.sum!(values);
  }
  return new Set(values).size === 1 ? values[0] : null;
}

function group(rows: Rows, [properties = '', sequence]: string[], service: Service): Rows {
  const paths = splitOutside(properties.slice(1, -1), ',');
  const groups = new Map<string, Rows>();
  for (const row of rows) {
    // As JSON, 1 and "1" stay apart. The map keeps the order in which the groups first appear.
    const key = JSON.stringify(paths.map((path) => readPath(row, path)));
    groups.set(key, [...(groups.get(key) ?? []), row]);
  }
  return [...groups.values()].flatMap((members) => {
    const common: Row = {};
    for (const path of paths) {
      const segments = path.split('/');
      const last = segments.pop()!;
      // A path such as `Customer/Name` gives nested objects, with `Name` inside `Customer`; paths
      // that begin alike share the outer one.
      const owner = segments.reduce((value, name) => (value[name] ??= {}), common);
      owner[last] = readPath(members[0]!, path);
    }
    // Without a sequence, one empty result makes each group a single row; with one, a group gives
    // as many rows as the sequence does, perhaps none.
    const results = sequence ? apply(members, sequence, service) : [{}];
    return results.map((result) => ({ ...common, ...result }));
  });
}

// hierarchies

function findHierarchy({ hierarchies }: Service, name: string): Hierarchy {
  const hierarchy = hierarchies[name];
  if (!hierarchy) {
    throw new Error(`Not a hierarchy: ${name}`);
  }
  return hierarchy;
}

/** From the parent of the row up, as far as the rows reach. */
function pathUp(row: Row, byNode: Map<unknown, Row>, { parentOf }: Hierarchy): Rows {
  // A parent outside the rows ends the path, as a root does. The tree must have no cycles, or this
  // wouldn't end.
  const parent = byNode.get(parentOf(row));
  return parent ? [parent, ...pathUp(parent, byNode, { parentOf } as Hierarchy)] : [];
}

/** The input's rows above or below those that the sequence selects; these belong to it with "keep start". */
function findRelatives(
  rows: Rows,
  name: 'ancestors' | 'descendants',
  [nodes, qualifier, node, sequence = '', ...options]: string[],
  service: Service,
): Rows {
  const hierarchy = findHierarchy(service, `${nodes},${qualifier},${node}`);
  const byNode = new Map(rows.map((row) => [row[hierarchy.node], row]));
  // The sequence may give copies of rows, so its results are traced back by node to the input's
  // own objects, which the sets below compare by identity.
  const start = new Set(
    apply(rows, sequence, service).map((row) => byNode.get(row[hierarchy.node])!),
  );
  const distance = Number(
    options.find((option) => /^\d+$/.test(option)) ?? Number.POSITIVE_INFINITY,
  );
  const found = new Set<Row>(options.includes('keep start') ? start : []);

  for (const row of rows) {
    // The nearest come first, so a distance of 1 leaves just the parent.
    const above = pathUp(row, byNode, hierarchy).slice(0, distance);
    if (name === 'descendants') {
      if (above.some((each) => start.has(each))) {
        found.add(row);
      }
    } else if (start.has(row)) {
      for (const each of above) {
        found.add(each);
      }
    }
  }
  // Taken from the whole input, so a row counts as `collapsed` even if its children aren't in the
  // result.
  const parents = new Set(rows.map(hierarchy.parentOf));
  return rows
    .filter((row) => found.has(row))
    .map((row) => ({
      ...row,
      DrillState: parents.has(row[hierarchy.node]) ? 'collapsed' : 'leaf',
      DistanceFromRoot: String(pathUp(row, byNode, hierarchy).length),
    }));
}

/**
 * The first levels of the tree, parents before their children. `ExpandLevels` says for single nodes how many levels
 * below them are shown, whatever is so for the others.
 */
function topLevels(rows: Rows, parameters: string[], service: Service): Rows {
  // Cuts at the first equals sign only, so a value may hold others.
  const given = Object.fromEntries(parameters.map((each) => each.split(/=(.*)/s, 2)));
  const { HierarchyNodes, HierarchyQualifier, NodeProperty, Levels, ExpandLevels } = given;
  const unquote = (text: string) => text.slice(1, -1);
  const hierarchy = findHierarchy(
    service,
    `${HierarchyNodes},${unquote(HierarchyQualifier!)},${unquote(NodeProperty!)}`,
  );
  const expansions = new Map<unknown, number>(
    JSON.parse(ExpandLevels ?? '[]').map((each: { NodeID: unknown; Levels: number | null }) => [
      each.NodeID,
      each.Levels ?? Number.POSITIVE_INFINITY,
    ]),
  );
  const byNode = new Map(rows.map((row) => [row[hierarchy.node], row]));
  // Under `undefined` stand the roots, and rows whose parent isn't in the input.
  const children = new Map<Row | undefined, Rows>();
  for (const row of rows) {
    const parent = byNode.get(hierarchy.parentOf(row));
    children.set(parent, [...(children.get(parent) ?? []), row]);
  }

  const result: Rows = [];
  // Goes down depth first, so that each row is followed by its descendants. `levelsBelow` is how
  // many levels may still follow: with `Levels=2` a root has 1 and its children 0, which makes
  // those with children `collapsed`.
  const visit = (siblings: Rows, distance: number, levelsBelow: number) => {
    for (const row of siblings) {
      const below = children.get(row) ?? [];
      // A node's own number replaces the inherited one, and its descendants count down from it
      // unless they have their own.
      const levels = expansions.get(row[hierarchy.node]) ?? levelsBelow;
      const shown: Row = {
        ...row,
        DistanceFromRoot: String(distance),
        LimitedRank: String(result.length),
        DrillState: below.length === 0 ? 'leaf' : levels > 0 ? 'expanded' : 'collapsed',
      };
      // `push` returns the new length. For the fourth row that is 4; if two descendants follow,
      // the length grows to 6 and the count is 2. The row is already in the result, so the count
      // is added to it afterwards.
      const rank = result.push(shown);
      if (levels > 0) {
        visit(below, distance + 1, levels - 1);
      }
      shown.LimitedDescendantCount = String(result.length - rank);
    }
  };
  visit(children.get(undefined) ?? [], 0, Number(Levels ?? Number.POSITIVE_INFINITY) - 1);
  return result;
}
