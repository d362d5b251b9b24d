import valueAxisCore from './valueAxisCore.ts';

export default valueAxisCore;
