/**
 * In milliseconds. Of a longer delay browsers drop what is beyond 32 bits, and may be left with none: what
 * is to be repeated each month would then be repeated without a pause.
 */
const longestDelay = 2 ** 31 - 1;

export default longestDelay;
