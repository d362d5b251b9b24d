import installCharts from './chart/installCharts.ts';

let isStarted = false;

/** Makes the chart engine ready for use. Only the first call does anything. */
function startEngine(): void {
  if (!isStarted) {
    isStarted = true;
    installCharts();
  }
}

export default startEngine;
