namespace Outside.Advertising;

public enum AdEnd
{
    /// <summary>Watched long enough for a reward.</summary>
    Watched,
    ClosedEarly,
    NotShown,
}

/// <summary>Brings advertisements into the places that are sold under their names. It answers in a later frame.</summary>
public interface IAdNetwork
{
    /// <param name="answer">Gets whether there can be advertisements in this run.</param>
    void Start(Action<bool> answer);

    bool IsLoaded(string place);

    /// <param name="answer">Gets whether there is something to show now.</param>
    void Load(string place, Action<bool> answer);

    /// <summary>Covers the game with what was loaded, which is used up by that.</summary>
    void Show(string place, Action<AdEnd> end);

    /// <param name="height">Where the banner stands: 0 at the lower edge of the screen, 1 at the upper one.</param>
    void ShowBanner(string place, float height);

    void HideBanner(string place);
}
