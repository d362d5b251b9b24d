import StandardFormat from '../../../api/env/Format.ts';

const { customDefaultFormatter: _, ...Format } = StandardFormat;

/** How charts format their values, as the classic interface offers it. */
export default Format;
