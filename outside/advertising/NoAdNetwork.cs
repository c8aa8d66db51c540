/*
 * Turns down each request for an advertisement, with the answer posted through MainThread instead
 * of called on the spot, since IAdNetwork promises it later; the banner calls do nothing.
 */
using Nexo;

namespace Outside.Advertising;

/// <summary>Nobody advertises on a desktop.</summary>
public sealed class NoAdNetwork : IAdNetwork
{
    public void Start(Action<bool> answer) => MainThread.Post(() => answer(false));

    public bool IsLoaded(string place) => false;

    public void Load(string place, Action<bool> answer) => MainThread.Post(() => answer(false));

    public void Show(string place, Action<AdEnd> end) => MainThread.Post(() => end(AdEnd.NotShown));

    public void ShowBanner(string place, float height)
    {
    }

    public void HideBanner(string place)
    {
    }
}
