using Nexo;

namespace Outside.Identifiers;

public enum AppSetIdState
{
    Loading,
    Loaded,
    Failed,
}

/// <summary>Which apps share an app set ID.</summary>
public enum AppSetIdScope
{
    Application = 1,
    Developer = 2,
}

/// <summary>The platform's app set ID, which is shared by all apps of one developer on a device.</summary>
public interface IAppSetId
{
    AppSetIdState State { get; }

    /// <summary>The ID, or null if it is not loaded.</summary>
    string? Value { get; }

    AppSetIdScope Scope => AppSetIdScope.Developer;

    /// <summary>Requests the ID from the platform. <see cref="State"/> changes in a later frame.</summary>
    void Load();
}

/// <summary>Simulates the app set ID with a random ID for each data folder.</summary>
public sealed class DesktopAppSetId : IAppSetId
{
    private const string Key = "desktop_app_set_id";
    private const string OutcomeKey = "desktop_app_set_id_outcome";
    private int _readyFrame = int.MaxValue;

    /// <summary>
    /// The state in which each request ends. With <see cref="AppSetIdState.Loading"/>, requests never end. Takes effect after a restart,
    /// because programs request the ID only at startup.
    /// </summary>
    public AppSetIdState Outcome
    {
        get => (AppSetIdState)Preferences.GetInt(OutcomeKey, (int)AppSetIdState.Loaded);
        set
        {
            Preferences.SetInt(OutcomeKey, (int)value);
            Preferences.SaveSoon();
        }
    }

    public AppSetIdState State => Time.Frame >= _readyFrame ? Outcome : AppSetIdState.Loading;

    public string? Value => State == AppSetIdState.Loaded ? Preferences.GetText(Key) : null;

    public void Load()
    {
        if (!Preferences.Has(Key))
        {
            Preferences.SetText(Key, Guid.NewGuid().ToString("D"));
            Preferences.SaveSoon();
        }

        _readyFrame = Math.Min(_readyFrame, Time.Frame + 1);
    }
}
