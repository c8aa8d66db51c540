using Nexo;

namespace Outside.Identifiers;

public enum AppSetIdState
{
    Loading,
    Loaded,
    Failed,
}

/// <summary>The platform's id that all apps of one maker share on a device.</summary>
public interface IAppSetId
{
    AppSetIdState State { get; }

    /// <summary>The id once it is loaded.</summary>
    string? Value { get; }

    /// <summary>Asks the platform; the state changes on a later frame.</summary>
    void Load();
}

/// <summary>A desktop has one random id for each data folder.</summary>
public sealed class DesktopAppSetId : IAppSetId
{
    private const string Key = "desktop_app_set_id";
    private int _readyFrame = int.MaxValue;

    public AppSetIdState State => Time.Frame >= _readyFrame ? AppSetIdState.Loaded : AppSetIdState.Loading;

    public string? Value { get; private set; }

    public void Load()
    {
        if (!Preferences.Has(Key))
        {
            Preferences.SetText(Key, Guid.NewGuid().ToString("D"));
        }

        Value = Preferences.GetText(Key);
        _readyFrame = Math.Min(_readyFrame, Time.Frame + 1);
    }
}
