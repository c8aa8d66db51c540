using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Sends events and player data to the publisher's analytics. Failed requests are not retried.</summary>
/// <remarks>Exactly one of the two callbacks is called, on the main thread. Tasks return whether the publisher accepted the data.</remarks>
public interface IQTrackService : IService
{
    void TrackEvent(QEvent qEvent, Action? onSuccess, Action? onFail);

    Task<bool> TrackEventAsync(QEvent qEvent);

    void TrackEvents(IReadOnlyList<QEvent> qEventList, Action? onSuccess, Action? onFail);

    Task<bool> TrackEventsAsync(IReadOnlyList<QEvent> qEventList);

    void TrackLogEncryptAssociate(QLogEncryptAssociate qLogEncryptAssociate, Action? onSuccess, Action? onFail);

    Task<bool> TrackLogEncryptAssociateAsync(QLogEncryptAssociate qLogEncryptAssociate);
}
