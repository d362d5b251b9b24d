/** A module of a classic chart as tests drive it: with all that its class has, whatever the others know of it. */
export interface ClassicModule {
  (selection?: any, ...how: any[]): any;
  alias?: string;
  [operation: string]: any;
}
