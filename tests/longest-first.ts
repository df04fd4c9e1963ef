import { BaseSequencer, type TestSpecification } from "vitest/node";

// Without earlier measurements, the test runner starts with the largest files. These files are small but slow, because
// they repeatedly start the program or another process.
const LONGEST = [
  "tests/disk/killed-during-profile-import.test.ts",
  "tests/disk/killed-in-mid-show.test.ts",
  "tests/disk/killed-during-save.test.ts",
  "tests/disk/killed-during-package-write.test.ts",
  "tests/windows/whole-evening.test.ts",
  "tests/windows/corrected-subtitles.test.ts",
  "tests/windows/cloud-shows.test.ts",
  "tests/windows/show-access.test.ts",
  "tests/windows/qlab-page.test.ts",
  "tests/windows/whole-show.test.ts",
  "tests/windows/packaged-self-check.test.ts",
  "tests/windows/cloud-sign-in.test.ts",
];

/** Runs the slowest files first, so that none is still running alone at the end. */
export class LongestFirst extends BaseSequencer {
  override async sort(files: TestSpecification[]): Promise<TestSpecification[]> {
    const place = ({ moduleId }: TestSpecification) => {
      const index = LONGEST.findIndex((file) => moduleId.endsWith(`/${file}`));
      return index === -1 ? LONGEST.length : index;
    };
    return (await super.sort(files)).sort((a, b) => place(a) - place(b));
  }
}
