import appenders from '../../framework/common/log/appenders.ts';

const { ConsoleAppender, DivAppender, AjaxAppender } = appenders;

/** `kaw.viz.api.log.Appender`: the places to which the charts' log can write. */
export default { ConsoleAppender, DivAppender, AjaxAppender };
