namespace Quenza.Core.Net;

/// <summary>Timeouts and limits for web requests, and settings for the connection check.</summary>
public class NetSettings
{
    public TimeSpan ActiveCheckTimeoutTimeSpan { get; set; }

    /// <summary>The delay between two connection checks.</summary>
    public TimeSpan PeriodicCheckDelayTimeSpan { get; set; }

    /// <summary>The name of the host to contact when checking the connection.</summary>
    public string? ActiveCheckUrl { get; set; }

    public int ActiveCheckPort { get; set; }

    /// <summary>The fraction of the timeout after which a request counts as slow.</summary>
    public float LagSignalThresholdFraction { get; set; }

    public TimeSpan DefaultTimeoutTimeSpan { get; set; }

    /// <summary>The default maximum time that a request may go without sending or receiving data. Zero means no limit.</summary>
    public TimeSpan DefaultProgressTimeoutTimeSpan { get; set; }

    /// <summary>The maximum number of retries after connection failures.</summary>
    public int MaxInternalErrorRetries { get; set; }

    /// <summary>The maximum number of requests that a queue sends simultaneously.</summary>
    public int MaxConcurrentRequests { get; set; }

    /// <summary>How long a queue waits for a connection before its requests fail.</summary>
    public TimeSpan WebQueueWaitForInternetTimeoutTimeSpan { get; set; }

    /// <summary>The delay between two connection checks. Never zero, because checks without a delay would block the frame loop.</summary>
    internal TimeSpan CheckDelay =>
        PeriodicCheckDelayTimeSpan == TimeSpan.Zero ? TimeSpan.FromMilliseconds(1) : PeriodicCheckDelayTimeSpan;

    /// <summary>Builds the settings. Values that are not set have defaults.</summary>
    public class Builder
    {
        public Builder()
        {
        }

        /// <summary>Creates a builder that starts with the values of existing settings.</summary>
        public Builder(NetSettings settings) => CopyFrom(settings);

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

        private void CopyFrom(NetSettings settings)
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
