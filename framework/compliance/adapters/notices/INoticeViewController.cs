using Vrelworks.Framework.Services.Compliance.UI;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>Controls a notice that the game shows to the player.</summary>
public interface INoticeViewController
{
    event EventHandler? OnDismissed;

    event EventHandler? OnShown;

    bool IsShowing { get; }

    void Initialize(ILocalization localization);

    void Show(IComplianceService service);

    void Close(IComplianceService service);

    /// <summary>Returns the text of one element of the notice, or null if the notice does not have this element.</summary>
    string? GetLocalization<TKey>(TKey key)
        where TKey : struct, Enum;
}

/// <summary>Controls a notice that is shown only during a certain period.</summary>
public interface INoticeViewControllerDateRanged
{
    DateTime? GetEffectivenessDateFrom();

    DateTime? GetEffectivenessDateTo();
}

/// <summary>Controls a notice that is never shown again after the player has closed it.</summary>
public interface INoticeViewControllerPersistent
{
    /// <summary>Returns the persistence key that stores whether the notice was shown.</summary>
    string GetShownPersistencyKey();

    /// <summary>Returns the persistence key that stores when the notice was closed.</summary>
    string GetShownTimestampPersistencyKey();
}

/// <summary>Controls a notice that is shown through the dialog queue of the compliance service.</summary>
public interface IInternalNoticeViewAdapter
{
    void SetDialogManager(IDialogManager dialogManager);
}

/// <summary>Notifies the player of changed terms or policies.</summary>
public interface IPolicyChangeNoticeViewController : INoticeViewController, INoticeViewControllerDateRanged, INoticeViewControllerPersistent
{
    event EventHandler? OnPolicyLinkRequested;

    string GetPolicyUrl();
}

/// <summary>Notifies the player that the game's service will be shut down.</summary>
public interface ISunsetNoticeViewController : INoticeViewController
{
    event EventHandler? OnLearnMoreLinkRequested;

    string GetLearnMoreLink();

    /// <summary>Returns the date from which the game can no longer be played.</summary>
    DateTime GetPhase2StartDate();
}
