/** The worker that merges chart templates, as a script for platforms that start none from a blob. */
import mergeAlong from '../kaw/viz/vizservices/service/property/mergeAlong.ts';
import mergeTemplateProperties from '../kaw/viz/zt5/controls/vizFrame/mergeTemplateProperties.ts';
import WorkerCode, { type WorkerScope } from '../kaw/viz/zt5/controls/WorkerCode.ts';

declare const self: WorkerScope;

WorkerCode(self, mergeTemplateProperties, mergeAlong);
