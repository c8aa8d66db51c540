namespace Quenza.Core.Net;

/// <summary>How long requests may take, how often they are repeated, and how the connection is watched.</summary>
public class NetSettings
{
    public TimeSpan ActiveCheckTimeoutTimeSpan { get; set; }

    /// <summary>The pause between two checks of the connection.</summary>
    public TimeSpan PeriodicCheckDelayTimeSpan { get; set; }

    /// <summary>Name of the host that is asked whether the device is online.</summary>
    public string? ActiveCheckUrl { get; set; }

    public int ActiveCheckPort { get; set; }

    /// <summary>The part of its time-out after which a request counts as slow.</summary>
    public float LagSignalThresholdFraction { get; set; }

    public TimeSpan DefaultTimeoutTimeSpan { get; set; }

    /// <summary>Zero for no limit.</summary>
    public TimeSpan DefaultProgressTimeoutTimeSpan { get; set; }

    /// <summary>How often one request is repeated after its connection failed.</summary>
    public int MaxInternalErrorRetries { get; set; }

    /// <summary>How many requests a queue sends at once.</summary>
    public int MaxConcurrentRequests { get; set; }

    /// <summary>How long a queue waits for the device to come online.</summary>
    public TimeSpan WebQueueWaitForInternetTimeoutTimeSpan { get; set; }

    /// <summary>The pause between two checks, but never none: a check without end would let no frame come.</summary>
    internal TimeSpan CheckPause =>
        PeriodicCheckDelayTimeSpan == TimeSpan.Zero ? TimeSpan.FromMilliseconds(1) : PeriodicCheckDelayTimeSpan;

    /// <summary>Makes settings; what is not set keeps its usual value.</summary>
    public class Builder
    {
        public Builder()
        {
        }

        /// <summary>Starts from other settings.</summary>
        public Builder(NetSettings settings) => Copy(settings);

        public TimeSpan ActiveCheckTimeoutTimeSpan { get; set; } = TimeSpan.FromSeconds(5);

        public TimeSpan PeriodicCheckDelayTimeSpan { get; set; } = TimeSpan.FromSeconds(10);

        public string? ActiveCheckUrl { get; set; } = "api.quenza.example";

        public int ActiveCheckPort { get; set; } = 80;

        public float LagSignalThresholdFraction { get; set; } = 0.5f;

        public TimeSpan DefaultTimeoutTimeSpan { get; set; } = TimeSpan.FromSeconds(15);

        public TimeSpan DefaultProgressTimeoutTimeSpan { get; set; }

        public int MaxInternalErrorRetries { get; set; } = 3;

        public int MaxConcurrentRequests { get; set; } = 10;

        public TimeSpan WebQueueWaitForInternetTimeoutTimeSpan { get; set; } = TimeSpan.FromSeconds(5);

        public NetSettings Build() => new()
        {
            ActiveCheckTimeoutTimeSpan = ActiveCheckTimeoutTimeSpan,
            PeriodicCheckDelayTimeSpan = PeriodicCheckDelayTimeSpan,
            ActiveCheckUrl = ActiveCheckUrl,
            ActiveCheckPort = ActiveCheckPort,
            LagSignalThresholdFraction = LagSignalThresholdFraction,
            DefaultTimeoutTimeSpan = DefaultTimeoutTimeSpan,
            DefaultProgressTimeoutTimeSpan = DefaultProgressTimeoutTimeSpan,
            MaxInternalErrorRetries = MaxInternalErrorRetries,
            MaxConcurrentRequests = MaxConcurrentRequests,
            WebQueueWaitForInternetTimeoutTimeSpan = WebQueueWaitForInternetTimeoutTimeSpan,
        };

        private void Copy(NetSettings settings)
        {
            ActiveCheckTimeoutTimeSpan = settings.ActiveCheckTimeoutTimeSpan;
            PeriodicCheckDelayTimeSpan = settings.PeriodicCheckDelayTimeSpan;
            ActiveCheckUrl = settings.ActiveCheckUrl;
            ActiveCheckPort = settings.ActiveCheckPort;
            LagSignalThresholdFraction = settings.LagSignalThresholdFraction;
            DefaultTimeoutTimeSpan = settings.DefaultTimeoutTimeSpan;
            DefaultProgressTimeoutTimeSpan = settings.DefaultProgressTimeoutTimeSpan;
            MaxInternalErrorRetries = settings.MaxInternalErrorRetries;
            MaxConcurrentRequests = settings.MaxConcurrentRequests;
            WebQueueWaitForInternetTimeoutTimeSpan = settings.WebQueueWaitForInternetTimeoutTimeSpan;
        }
    }
}
