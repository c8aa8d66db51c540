using Nexo;

namespace Quenza.Ads.TestConsole;

/// <summary>The bar above the list: back, where one is, and the buttons of the session.</summary>
public sealed class NavigationPanel
{
    public Image backgroundImage = null!;
    public Button backButton = null!;
    public Label titleLabel = null!;

    /// <summary>Pauses the session and lets it go on.</summary>
    public Button managerControlButton = null!;
    public Image managerControlImage = null!;
    public Sprite? pauseImage;
    public Sprite? playImage;
    public Button settingsButton = null!;

    internal void Show(bool isShown)
    {
        backButton.Object.SetActive(isShown);
        managerControlButton.Object.SetActive(isShown);
        settingsButton.Object.SetActive(isShown);
        backgroundImage.Enabled = titleLabel.Enabled = isShown;
    }

    internal void ShowSession(bool isRunning) => managerControlImage.Sprite = isRunning ? playImage : pauseImage;
}
