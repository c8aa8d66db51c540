/*
 * Offers event tracking to other services by forwarding each call to one QTrackServiceInternal,
 * which builds and sends the requests. Start must run before the tracking methods are used,
 * because it hands that object the services it sends with.
 */
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Services.Analytics;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Qdk;

public class QTrackService : AbstractService, IQTrackService
{
    /// <summary>
    /// Nothing in this class assigns the field, so it must have been filled in from outside, as the
    /// attribute requests, by the time Start reads it.
    /// </summary>
    [ServiceDependency(typeof(IAnalyticsService))]
    private readonly IAnalyticsService? _analyticsService = null;

    private readonly QTrackServiceInternal _internal = new();

    public void Awake()
    {
    }

    public void Start()
    {
        // The setters come before Initialize so that it finds the dependencies in place.
        _internal.SetAnalyticsService(_analyticsService!);
        _internal.SetQidService(ServiceUtils.LoadDependency<IQidService, QidService>());
        _internal.SetProxyService(ServiceUtils.LoadDependency<IQH4ProxyService, QH4ProxyService>());
        _internal.SetQApiService(ServiceUtils.LoadDependency<IQApiService, QApiService>());
        _internal.SetContext(Settings.GetInstance());
        _internal.Initialize();
    }

    public void Destroy()
    {
    }

    /// <summary>
    /// A single event travels as a batch of one, so it shares the path of TrackEvents and its
    /// record gets index 1.
    /// </summary>
    public void TrackEvent(QEvent qEvent, Action? onSuccess, Action? onFail) => TrackEvents([qEvent], onSuccess, onFail);

    public Task<bool> TrackEventAsync(QEvent qEvent) => TrackEventsAsync([qEvent]);

    public void TrackEvents(IReadOnlyList<QEvent> qEventList, Action? onSuccess, Action? onFail) =>
        _internal.TrackEvents(qEventList, onSuccess, onFail);

    public Task<bool> TrackEventsAsync(IReadOnlyList<QEvent> qEventList) => _internal.TrackEventsAsync(qEventList);

    public void TrackLogEncryptAssociate(QLogEncryptAssociate qLogEncryptAssociate, Action? onSuccess, Action? onFail) =>
        _internal.TrackLogEncryptAssociate(qLogEncryptAssociate, onSuccess, onFail);

    public Task<bool> TrackLogEncryptAssociateAsync(QLogEncryptAssociate qLogEncryptAssociate) =>
        _internal.TrackLogEncryptAssociateAsync(qLogEncryptAssociate);
}
