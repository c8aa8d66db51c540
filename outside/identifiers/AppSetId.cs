using Nexo;

namespace Outside.Identifiers;

public enum AppSetIdState
{
    Loading,
    Loaded,
    Failed,
}

/// <summary>The apps that share an app set ID: only the app itself, or all apps of its developer.</summary>
public enum AppSetIdScope
{
    Application = 1,
    Developer = 2,
}

/// <summary>The platform's app set ID, which is shared by all apps of one developer on a device.</summary>
public interface IAppSetId
{
    AppSetIdState State { get; }

    /// <summary>The app set ID, or null if it has not been loaded.</summary>
    string? Value { get; }

    AppSetIdScope Scope => AppSetIdScope.Developer;

    /// <summary>Starts loading the ID from the platform. The property <see cref="State"/> is updated in a later frame.</summary>
    void Load();
}

/// <summary>Simulates the app set ID on a desktop. The ID is random, and stored in the player's data folder.</summary>
public sealed class DesktopAppSetId : IAppSetId
{
    private const string Key = "desktop_app_set_id";
    private const string OutcomeKey = "desktop_app_set_id_outcome";
    private int _readyFrame = int.MaxValue;

    /// <summary>
    /// The simulated result of loading the ID. With <see cref="AppSetIdState.Loading"/>, loading never ends. Takes effect after a restart,
    /// because programs load the ID only at startup.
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
