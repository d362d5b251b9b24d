/**
 * What a host reads from its own tables for a chart: the fields that are fed, as a cross table. The
 * dimensions of the first feed run across, those of the others down, and each feed of measures has a
 * group of its own. `slice` may name members, such as { Year: '2024' }, to which the data keeps.
 */
kaw.ui.define(['kaw/viz/api/data/CrosstableDataset'], (CrosstableDataset) => {
  const COUNTRIES = ['France', 'Italy', 'Spain'];
  const YEARS = ['2024', '2025', '2026'];
  const SALES = COUNTRIES.flatMap((Country, column) =>
    YEARS.map((Year, row) => {
      const Revenue = (column + 2) * (row + 3) * 10;
      return { Country, Year, Revenue, Profit: Revenue * (0.2 + row / 10 - column / 20) };
    }),
  );

  const passes = (row) => (filter) =>
    filter.values().some(({ value }) => value === row[filter.id()]) !== filter.isExcluded();

  function readSales(feeds, filters = [], slice = {}) {
    const fed = (type) => feeds.filter((feed) => feed.type() === type && feed.values()?.length);
    const groups = fed('Measure').map((feed) => feed.values().map((one) => one.id()));
    const axesFed = {};
    for (const feed of fed('Dimension')) {
      // the rows and columns of a trellis are one axis
      const [axis] = feed.id().split('.');
      const fields = feed.values().filter((one) => one.type() !== 'mnd');
      axesFed[axis] = [...(axesFed[axis] ?? []), ...fields.map((one) => one.id())];
    }
    const dimensions = Object.values(axesFed).filter((names) => names.length > 0);
    // networks and trees have no measures
    if (groups.length === 0 && dimensions.length === 0) {
      return null;
    }

    const rows = SALES.filter((row) => filters.filter((one) => !one.isEmpty()).every(passes(row)))
      // its members come from the same table
      .filter((row) => Object.entries(slice).every(([name, member]) => row[name] === member));
    const axes = [dimensions[0] ?? [], dimensions.slice(1).flat()].map((names) => {
      const keyOf = (row) => names.map((name) => row[name]).join();
      const members = [...new Map(rows.map((row) => [keyOf(row), row])).values()].sort(
        (one, other) => keyOf(one).localeCompare(keyOf(other)),
      );
      return { names, keyOf, members };
    });
    const [across, down] = axes;
    const sum = (measure, column, line) => {
      const found = rows.filter(
        (row) => across.keyOf(row) === across.keyOf(column) && down.keyOf(row) === down.keyOf(line),
      );
      return found.length === 0 ? null : found.reduce((total, row) => total + row[measure], 0);
    };

    const data = new CrosstableDataset();
    data.data({
      analysisAxis: axes
        .map(({ names, members }, index) => ({
          index: index + 1,
          data: names.map((name) => ({ name, values: members.map((row) => row[name]) })),
        }))
        .filter((axis) => axis.data.length > 0),
      measureValuesGroup: groups.map((measures, index) => ({
        index: index + 1,
        data: measures.map((name) => ({
          name,
          values: down.members.map((line) =>
            across.members.map((column) => sum(name, column, line)),
          ),
        })),
      })),
    });
    return data;
  }

  readSales.membersOf = (field) => [...new Set(SALES.map((row) => row[field]))];
  return readSales;
});
