import enumOf from '../../../base/util/enumOf.ts';

/** Where a list binding over an OData service filters and sorts. */
const OperationMode = enumOf(
  /** As the model decides. */
  'Default',
  'Server',
  /** All rows are loaded, and worked on here. */
  'Client',
  /** Here as long as the service holds fewer rows than a threshold. */
  'Auto',
);

type OperationMode = keyof typeof OperationMode;

export default OperationMode;
