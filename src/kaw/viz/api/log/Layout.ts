import layouts from '../../framework/common/log/layouts.ts';

/** `kaw.viz.api.log.Layout`: the forms in which an appender can write. */
export default { ...layouts };
