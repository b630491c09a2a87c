import { MissingPage } from "@/base-ui/pages/missing-page";
import { notFoundText, URLRouter } from "@/url-dispatcher/url-router";

// the link may need a newer version
URLRouter.notFound = (action) => <MissingPage text={notFoundText(action)} />;
