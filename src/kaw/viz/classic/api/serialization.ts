import MigrationTool from '../migrate/MigrationTool.ts';

/** Brings charts up to date that earlier versions of the classic engine have saved. */
const serialization = { migrate: MigrationTool.migrate };

export default serialization;
