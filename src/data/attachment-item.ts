/** An uploaded file, most often a picture. */
export class AttachmentItem {
  uuid?: string;
  url?: string;
  /** signed, for a file that only the clinic may read */
  signUrl?: string;
  /** read it at `signUrl` */
  useImageSignUrl?: boolean;
  fileName?: string;
  /** place among the attachments */
  sort?: number;
  /** pixels */
  imageWidth?: number;
  imageHeight?: number;
  fileSize?: number;
}
