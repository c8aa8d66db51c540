using Vrelworks.Framework.Services.Compliance.UI;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Sends analytics events about the player's steps in the compliance dialogs.</summary>
public interface IAnalyticsBinding
{
    void Track(string type, string step, string? legalVersion = null);

    void TrackConsent(string screen, string step, string? status = null, string? accessType = null);

    void TrackDialogOpened(IDialogBase dialog);

    void TrackDialogDismissed(IDialogBase dialog);

    void TrackAgeGate(string screen, string type, string? ageInput = null);
}

/// <summary>Determines which dialog steps are tracked, and in which analytics funnel.</summary>
[Flags]
public enum AnalyticsOptions : uint
{
    NoTracking = 0,
    OnOpen = 1,
    OnDismiss = 4,
    AgeGateTracking = 8,
    Default = OnOpen | OnDismiss,
}
