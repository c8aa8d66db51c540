using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>
/// Hands over what the studio knows to the publisher's statistics, at once or not at all. Of two callbacks exactly one is called, on the main
/// thread; tasks say whether it was taken.
/// </summary>
public interface IQTrackService : IService
{
    void TrackEvent(QEvent qEvent, Action? onSuccess, Action? onFail);

    Task<bool> TrackEventAsync(QEvent qEvent);

    void TrackEvents(IReadOnlyList<QEvent> qEventList, Action? onSuccess, Action? onFail);

    Task<bool> TrackEventsAsync(IReadOnlyList<QEvent> qEventList);

    void TrackLogEncryptAssociate(QLogEncryptAssociate qLogEncryptAssociate, Action? onSuccess, Action? onFail);

    Task<bool> TrackLogEncryptAssociateAsync(QLogEncryptAssociate qLogEncryptAssociate);
}
