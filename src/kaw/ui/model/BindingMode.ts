import enumOf from '../../base/util/enumOf.ts';

/** Who follows whom in a binding. Only two-way bindings write values back to the model. */
const BindingMode = enumOf(
  /** The default of the model. */
  'Default',
  /** Read once. */
  'OneTime',
  'OneWay',
  'TwoWay',
);

type BindingMode = keyof typeof BindingMode;

export default BindingMode;
