import { View } from "@host";
import type { ReactNode } from "react";
import type { Observable } from "rxjs";
import { AppBarIcon } from "@/base-ui/buttons/app-bar-icon";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { Badge } from "@/base-ui/views/badge";
import { readWithNews } from "@/bloc/page-news";
import { registrationChanges } from "@/registration/data/registration-changes";
import { Sizes } from "@/theme/sizes";
import { TherapyRegistrationPage } from "./therapy-registration-page";
import { getTherapists, getTherapyDay, ownOrFirst } from "./therapy-registration-page-bloc";

export interface Therapies {
  /** the number of today's appointments */
  todayTotalCount?: number | undefined;
}

/** What the entry to the therapists' board shows, now and after changes. Undefined if nobody can be booked. */
export const followTherapies = (): Observable<Therapies | undefined> =>
  readWithNews(readTherapies, registrationChanges);

async function readTherapies(): Promise<Therapies | undefined> {
  const therapist = ownOrFirst(await getTherapists());
  return therapist && ((await getTherapyDay(therapist, new Date()).catchIgnore()) ?? {});
}

/** The way to the therapists' board, for the bar above a list. */
export const TherapyBoardEntry = ({ therapies }: { therapies: Therapies | undefined }): ReactNode =>
  therapies && (
    <View style={{ marginLeft: Sizes.dp4, marginRight: -Sizes.dp8 }}>
      <Badge value={therapies.todayTotalCount || undefined} position={{ right: Sizes.dp12, top: Sizes.dp12 }}>
        <AppBarIcon
          name="calendar"
          label="理疗预约"
          onClick={() => void KIVNavigator.navigateToPage(<TherapyRegistrationPage />)}
        />
      </Badge>
    </View>
  );
