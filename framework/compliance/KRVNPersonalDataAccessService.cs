/*
 * Loads the platform's app set id at start and publishes it as VendorId. Start attaches the Poll
 * coroutine, which requests the id, checks its state until it leaves Loading or the wait runs out,
 * then sets VendorId and raises OnServiceInitialized. Until that event VendorId is null, which
 * readers cannot tell apart from a device without an id.
 */
using System.Collections;
using Nexo;
using Outside.Identifiers;
using Vrelworks.Framework.Core.Scene;
using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Waits for the platform's identifiers, but not for ever: without an answer the device has none.</summary>
public class KRVNPersonalDataAccessService(IAppSetId appSetId) : AbstractService, IKRVNPersonalDataAccessService
{
    private const float PollSeconds = 0.05f;
    private const float LongestWait = 5;

    public event Action? OnServiceInitialized;

    public string? VendorId { get; private set; }

    public void Awake()
    {
    }

    public void Start() => SceneAttachment.AttachCoroutine(Poll());

    public void Destroy()
    {
    }

    private IEnumerator Poll()
    {
        appSetId.Load();
        var start = Time.RealTime;
        yield return null;
        while (appSetId.State == AppSetIdState.Loading)
        {
            if (Time.RealTime - start > LongestWait)
            {
                logger.Fatal("The vendor id provider gave no answer within {0} seconds. The device goes on without a vendor id.", LongestWait);
                break;
            }

            yield return Wait.RealSeconds(PollSeconds);
        }

        // After a timeout the state is still Loading, so this gives null just as a failed load
        // does. The value is set before the event so that handlers can read it.
        VendorId = appSetId.State == AppSetIdState.Loaded ? appSetId.Value : null;
        OnServiceInitialized?.Invoke();
    }
}
