/** A drive that the dashcam cloud has recorded. */
export interface TrackRecord {
  request_id: string;
  /** In seconds. */
  start_time: number;
  end_time?: number;
  start_long?: number;
  start_lat?: number;
  /** Missing if the position was lost. */
  end_long?: number;
  end_lat?: number;
}
export interface TrackDetail extends TrackRecord {
  stroke_position?: {
    /** In driving order, each as `longitude,latitude`. */
    rows: { location: string }[];
    /** In metres. */
    distance: number;
  };
}
export interface TrackParam {
  eye_device_id: string;
  request_id: string;
}

declare module '@/widget/script/server-types' {
  interface DashcamCloud {
    /** Tracks in batches, newest first. With a `request_id`: only that track, with its details. */
    'v2/Device/stroke'(
      sent: { eye_device_id: string; offset: number; limit: number } | TrackParam,
    ): { total?: number; rows?: TrackRecord[] } & Partial<TrackDetail>;
    'DELETE v2/Device/stroke'(sent: TrackParam): object;
  }
}
