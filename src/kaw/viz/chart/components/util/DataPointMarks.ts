/** The ids by which the nodes of data points, of their labels and of stack totals are found again. */

const DATA_ID = 'data-id';
const DATA_POINT_ID = 'data-datapoint-id';
const STACK_ID = 'data-stack-id';

const DataPointMarks = {
  /** The point's number within its plot. */
  setDataId: setter(DATA_ID),
  getDataId: getter(DATA_ID),

  /** The point's id in the data model. */
  setDataPointId: setter(DATA_POINT_ID),
  getDataPointId: getter(DATA_POINT_ID),

  setStackId: setter(STACK_ID),
  getStackId: getter(STACK_ID),
};

function setter(attribute: string) {
  return (node: Element, id: number | string | null) => node.setAttribute(attribute, String(id));
}

function getter(attribute: string) {
  return (node: Element) => node.getAttribute(attribute);
}

export default DataPointMarks;
