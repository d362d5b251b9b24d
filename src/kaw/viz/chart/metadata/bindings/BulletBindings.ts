/*
 * Passes eight feeds to feedTable; the trellis, category and colour ones set acceptMND to false,
 * the four others set nothing.
 */
import feedTable from './feedTable.ts';

/** The feeds of bullet charts. */
const BulletBindings = feedTable({
  trellisColumn: { acceptMND: false },
  trellisRow: { acceptMND: false },
  categoryAxis: { acceptMND: false },
  color: { acceptMND: false },
  actualValues: {},
  additionalValues: {},
  targetValues: {},
  forecastValues: {},
});

export default BulletBindings;
