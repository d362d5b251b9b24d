/** The rules that shape the domains of scales, for values and for members. */
import MemberDomains from './MemberDomains.ts';
import ValueDomains from './ValueDomains.ts';

const ScaleUtil = { ...ValueDomains, ...MemberDomains };

export default ScaleUtil;
