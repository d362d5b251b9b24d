/**
 * An extension can bring a chart type of its own. It registers that through `kaw.viz.extapi`, which is
 * there once the chart engine has started: at the latest when somebody asks for it.
 */
function offerChartInterface(): void {
  kaw.viz ??= {};
  if (Object.hasOwn(kaw.viz, 'extapi')) {
    return;
  }
  Object.defineProperty(kaw.viz, 'extapi', {
    configurable: true,
    get() {
      delete kaw.viz.extapi;
      kaw.ui.requireSync('kaw/viz/startEngine')();
      return kaw.viz.extapi;
    },
  });
}

export default offerChartInterface;
