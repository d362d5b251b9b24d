/** The kinds of data that a chart is drawn from, as they are written in saved charts. */
const DatasetType = {
  CrosstableDataset: 'Crosstable',
  FlatTableDataset: 'FlatTable',
  /** Plain data, for tables. */
  RawDataset: 'JSON',
} as const;

export default DatasetType;
