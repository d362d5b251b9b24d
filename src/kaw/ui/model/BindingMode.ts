/** Who follows whom in a binding. Only two-way bindings write values back to the model. */
const BindingMode = {
  /** The default of the model. */
  Default: 'Default',
  /** Read once. */
  OneTime: 'OneTime',
  OneWay: 'OneWay',
  TwoWay: 'TwoWay',
} as const;

type BindingMode = keyof typeof BindingMode;

export default BindingMode;
