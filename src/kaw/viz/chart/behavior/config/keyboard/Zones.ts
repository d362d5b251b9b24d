/** The groups of elements between which the tab key moves, in its order. */
const Zones = { DATA_POINTS: 1, AXIS: 2, LEGEND: 3, SECOND_AXIS: 4 } as const;

export type ZoneNumber = (typeof Zones)[keyof typeof Zones];

export default Zones;
