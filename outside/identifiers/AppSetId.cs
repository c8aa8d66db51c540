using Nexo;

namespace Outside.Identifiers;

public enum AppSetIdState
{
    Loading,
    Loaded,
    Failed,
}

/// <summary>Who shares an app set id.</summary>
public enum AppSetIdScope
{
    Application = 1,
    Developer = 2,
}

/// <summary>The platform's id that all apps of one maker share on a device.</summary>
public interface IAppSetId
{
    AppSetIdState State { get; }

    /// <summary>The id once it is loaded.</summary>
    string? Value { get; }

    AppSetIdScope Scope => AppSetIdScope.Developer;

    /// <summary>Asks the platform; the state changes on a later frame.</summary>
    void Load();
}

/// <summary>A desktop has one random id for each data folder.</summary>
public sealed class DesktopAppSetId : IAppSetId
{
    private const string Key = "desktop_app_set_id";
    private const string OutcomeKey = "desktop_app_set_id_outcome";
    private int _readyFrame = int.MaxValue;

    /// <summary>How each request for it ends; <see cref="AppSetIdState.Loading"/> means never. Programs ask once, at their start.</summary>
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
