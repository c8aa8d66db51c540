/*
 * Runs as a frame controlled task that the adapter queues in OnServiceReady. Run returns Retry
 * until the SDK supplies an ID, then publishes a mapping event and an attribution event, and
 * returns Done.
 */
using Nexo;
using Outside;
using Vrelworks.Framework.Core.PlatformUtils.FrameControlledTask;

namespace Vrelworks.Framework.Services.Analytics;

/// <summary>
/// Waits until the attribution provider has assigned an ID to the device, and reports that ID to the studio once per process.
/// </summary>
public sealed class SendAppsFlyerAttributionIdToKorvaneTask(AppsFlyerAdapter adapter) : FrameControlledTaskRunnableAbstract
{
    /// <summary>
    /// Static, because each OnServiceReady creates a new task and they must share the result.
    /// </summary>
    private static bool _sentOnceToken;

    static SendAppsFlyerAttributionIdToKorvaneTask() => StaticState.OnReset(static () => _sentOnceToken = false);

    public override string Subject => "Sending Attribution ID from AppsFlyer to Korvane";

    public override FrameControlledTaskExecutionState Run()
    {
        if (_sentOnceToken)
        {
            _logger.Debug("Attribution ID has already sent.");
            return FrameControlledTaskExecutionState.Done;
        }

        var attributionId = PlatformServices.Attribution.GetId();
        if (string.IsNullOrEmpty(attributionId))
        {
            return FrameControlledTaskExecutionState.Retry;
        }

        // The player's ID is set again because it may have been unknown when StartSdk ran.
        PlatformServices.Attribution.SetCustomerUserId(AppsFlyerAdapter.PlayerId);
        _logger.Debug("Sending appsflyer_id_mapping");
        var eventData = new Dictionary<string, string?> { ["appsflyer_id"] = attributionId };
        var analyticsService = adapter.GetService()!;
        analyticsService.PublishEvent(
            new TrackEventRequest(AppsFlyerAdapter.ImplementationId, "appsflyer_id_mapping", eventData, onlyOnce: true));
        _logger.Debug("Sending Attribution ID");
        analyticsService.PublishEvent(new TrackingProviderAttributionEvent(AppsFlyerAdapter.ImplementationId, attributionId));
        // Set last, so an exception while publishing leaves it false and a later run can send the
        // ID again.
        _sentOnceToken = true;
        return FrameControlledTaskExecutionState.Done;
    }
}
