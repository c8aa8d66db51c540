using System.Collections;
using Nexo;
using Vrelworks.Framework.Core.Scene;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>
/// Replaces the game's own screen about tracking in tests. Shows nothing, and completes with a given status after five seconds.
/// </summary>
public sealed class KRVNMockAppleTrackingOnboardingViewController(
    KRVNAppleTrackingOnboardingStatus responseStatus) : IKRVNAppleTrackingOnboardingViewController
{
    private const float ResponseDelay = 5;
    private readonly Logger _logger = Logger.Factory.Create<KRVNMockAppleTrackingOnboardingViewController>();

    public event EventHandler<KVRNAppleTrackingOnboardingCompleteEventArgs>? OnComplete;

    public void Show(IKRVNCoreComplianceService service)
    {
        _logger.Debug("Show() called Completing in 5 seconds with status: {0}", responseStatus);
        DelayedCall(ResponseDelay, Complete, realtime: true);
    }

    public void Dispose(bool popupRequested, AppTrackingAuthorizationStatus status) =>
        _logger.Debug("Popup Requested: {0}, Final Status: {1}", popupRequested, status);

    /// <param name="delayTime">The delay in seconds.</param>
    /// <param name="task">The action to run after the delay.</param>
    /// <param name="realtime">Whether the delay continues while the game's time is paused.</param>
    public static void DelayedCall(float delayTime, Action task, bool realtime)
    {
        SceneAttachment.AttachCoroutine(Run());

        IEnumerator Run()
        {
            yield return realtime ? Wait.RealSeconds(delayTime) : Wait.Seconds(delayTime);
            task();
        }
    }

    private void Complete()
    {
        _logger.Debug("OnComplete event invoked.");
        OnComplete?.Invoke(this, new KVRNAppleTrackingOnboardingCompleteEventArgs(responseStatus));
    }
}
