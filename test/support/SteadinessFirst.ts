import { BaseSequencer, type TestSpecification } from 'vitest/node';

/**
 * The test that counts what stays in memory collects garbage hundreds of times. In a thread that has run a hundred
 * other files, that takes a busy machine a quarter of an hour in place of two minutes.
 */
export class SteadinessFirst extends BaseSequencer {
  override async sort(files: TestSpecification[]): Promise<TestSpecification[]> {
    const rank = ({ moduleId }: TestSpecification) => Number(!moduleId.includes('steadiness'));
    const sorted = await super.sort(files);
    return sorted.sort((one, other) => rank(one) - rank(other));
  }
}
