/**
 * Writes no markup at all, whatever control is being rendered.
 */
const ChartContainerToolbarPlaceholderRenderer = {
  apiVersion: 2,

  render(): void {},
};

export default ChartContainerToolbarPlaceholderRenderer;
