using Nexo;

namespace Quenza.Ads.TestConsole;

/// <summary>
/// The bar at the top of the console. It shows the current path, and has buttons to go back, pause the session and open the settings.
/// </summary>
public sealed class NavigationPanel
{
    public Image backgroundImage = null!;
    public Button backButton = null!;
    public Label titleLabel = null!;

    /// <summary>The button that pauses or resumes the ad session.</summary>
    public Button managerControlButton = null!;

    /// <summary>The icon on <see cref="managerControlButton"/>.</summary>
    public Image managerControlImage = null!;
    public Sprite? pauseImage;
    public Sprite? playImage;
    public Button settingsButton = null!;

    internal void SetVisible(bool isVisible)
    {
        backButton.Object.SetActive(isVisible);
        managerControlButton.Object.SetActive(isVisible);
        settingsButton.Object.SetActive(isVisible);
        backgroundImage.Enabled = isVisible;
        titleLabel.Enabled = isVisible;
    }

    internal void ShowSessionState(bool isRunning) => managerControlImage.Sprite = isRunning ? playImage : pauseImage;
}
