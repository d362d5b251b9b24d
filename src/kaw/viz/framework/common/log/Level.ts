/** The levels of the engine's log; they rise with severity. NO switches output off. */
const Level = { NO: 0, TRACE: 1, DEBUG: 2, INFO: 3, WARN: 4, ERROR: 5 } as const;

export type LevelName = Exclude<keyof typeof Level, 'NO'>;

export default Level;
