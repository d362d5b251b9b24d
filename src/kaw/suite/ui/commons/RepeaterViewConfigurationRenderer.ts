/** The view repeater shows what a view configures. */
const RepeaterViewConfigurationRenderer = {
  apiVersion: 2,

  render(): void {},
};

export default RepeaterViewConfigurationRenderer;
