/*
 * Plays a headless game through the settings and the pages that open from them, and checks where
 * the player ends up when a page closes. The usual path is to show a menu, tap something, let the
 * host run until the effect is due, and then look at the active menu, the visible texts or what
 * the host was asked to open. Another group of tests takes screenshots directly and measures the
 * texture, which the game passes on through the UI context. xUnit creates a new instance for each
 * test case, so no case sees the settings or purchases of another.
 */
using Game.Tests.Services;
using MenuSystem;
using Nexo;
using Vrelworks.Framework.Services.AudioService;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Menus;

/// <summary>Tests the settings, links, credits and screenshots.</summary>
public sealed class SettingsTests : IDisposable
{
    private readonly HeadlessGame _game = new();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void SwitchesShowTheirState()
    {
        var audio = (IAudio)GameServices.GetAudioService();
        _game.ShowMenu(MenuType.Settings);
        var menu = _game.GetMenu<SettingsMenu>();
        _game.Tap(menu.SoundButton);
        _game.Tap(menu.NotificationsButton);
        Assert.True(audio.IsMuted());
        Assert.False(GameServices.GetNotificationProvider().isEnabled);
        Assert.False(menu.SoundOnImage.ActiveSelf);
        // The music has a switch of its own, so muting the sound must leave its image alone.
        Assert.True(menu.MusicOnImage.ActiveSelf);
        Assert.True(menu.NotificationOffImage.ActiveSelf);

        _game.Tap(menu.SoundButton);
        Assert.False(audio.IsMuted());
        Assert.True(menu.SoundOnImage.ActiveSelf);
    }

    [Fact]
    public void EarlierPurchasesCanBeRestored()
    {
        // The purchase must be in the shop before the restart, because the game receives the shop
        // only while it is being set up.
        var shop = new TestShop { EarlierPurchases = { StoreConfig.RemoveAds } };
        _game.Restart(configure: shop.Install);
        // Lets the startup pass, in which the game also looks for approved purchases, so that the
        // tap alone causes the result below.
        _game.Host.Run(1.5);
        _game.ShowMenu(MenuType.Settings);
        var button = _game.GetMenu<SettingsMenu>().RestorePurchasesButton;
        _game.Tap(button);
        _game.Host.Run(1);
        Assert.Contains("Restore purchases successful!", _game.GetVisibleTexts());
        Assert.True(_game.Player.hasRemoveAds);
        // A restored purchase must be completely handled, not left over for a later report.
        Assert.False(GameServices.GetPurchaseHandlerService().HasUnhandledPurchaseItem());

        _game.ConfirmPopup();
        Assert.Equal(MenuType.Settings, _game.ActiveMenu);
    }

    [Fact]
    public void WithoutAShopNothingCanBeRestored()
    {
        // A restart without a configuration leaves the game without a shop.
        _game.Restart();
        _game.ShowMenu(MenuType.Settings);
        Assert.False(_game.GetMenu<SettingsMenu>().RestorePurchasesButton.IsActive);
    }

    [Fact]
    public void AnEmailToTheSupportContainsTheUserId()
    {
        _game.ShowMenu(MenuType.Settings);
        _game.Tap(_game.GetMenu<SettingsMenu>().ContactUsButton);
        var emailLink = Assert.Single(_game.Host.OpenedLinks).OriginalString;
        Assert.StartsWith("mailto:support@", emailLink);

        // The pages of the privacy policy and the terms name the same address.
        var address = emailLink["mailto:".Length..emailLink.IndexOf('?', StringComparison.Ordinal)];
        Assert.Contains(address, Resources.ReadText("texts/pages/en"));
        // Spaces must be written as %20 and line breaks as %0A. The user ID comes after two line
        // breaks, which leaves room for the player's own words above it.
        Assert.Contains("?subject=Pellbury%21%20Support&body=%0A%0AUser%20ID%3A%20" + GameServices.GetUserService().GetUserId(), emailLink);

        // Some e-mail programs would show a plus sign instead of a space.
        Assert.DoesNotContain("+", emailLink);
    }

    [Fact]
    public void ClosingThePrivacySettingsReturnsToTheSettings()
    {
        _game.ShowMenu(MenuType.Settings);
        _game.Tap("Privacy settings");
        _game.RunUntil(() => IsVisible("DELETE MY DATA"));
        _game.Host.Run(0.5);
        _game.Host.PressKeys(Key.Escape);
        _game.RunUntil(() => !IsVisible("DELETE MY DATA"));
        Assert.Equal(MenuType.Settings, _game.ActiveMenu);

        // The whole text of a label must match, so a longer sentence that contains these words
        // does not count.
        static bool IsVisible(string text) => Scene.FindAll<Label>().Any(label => label.Text == text);
    }

    /// <summary>A desktop may have no e-mail program, so the button always shows the address.</summary>
    [Fact]
    public void TheContactButtonShowsTheAddressOfTheSupport()
    {
        _game.ShowMenu(MenuType.Settings);
        _game.Tap("Write to us");
        _game.WaitForMenuAnimation();
        Assert.Contains(_game.GetVisibleTexts(), static text => text.Contains("support@", StringComparison.Ordinal));

        _game.ConfirmPopup();
        Assert.Equal(MenuType.Settings, _game.ActiveMenu);
    }

    [Fact]
    public void ClosingTheRatingPageReturnsToTheSettings()
    {
        _game.ShowMenu(MenuType.Settings);
        _game.Tap("Rate us");
        WaitForPage("Do you like Orchado?");
        // The page stays open after a rating, so the player can change 2 stars to 5, and the
        // answer changes as well.
        _game.Tap("star 2");
        WaitForPage("Thank you for being honest!");
        _game.Tap("star 5");
        WaitForPage("Thank you!");
        _game.Host.PressKeys(Key.Escape);
        _game.RunUntil(static () => SceneObject.Find("star 5") == null);
        Assert.Equal(MenuType.Settings, _game.ActiveMenu);

        // Waits for the text and then half a second more, so that the next tap or key does not
        // arrive in the same frame in which the text appears.
        void WaitForPage(string text)
        {
            _game.WaitFor(text);
            _game.Host.Run(0.5);
        }
    }

    [Fact]
    public void CreditsCloseByThemselvesAfter20Seconds()
    {
        _game.ShowMenu(MenuType.Settings);
        _game.ShowMenu(MenuType.Credits);
        // The checks after 19 and 21 seconds enclose the expected 20 seconds with a tolerance of
        // one second on each side.
        _game.Host.Run(19);
        Assert.Equal(MenuType.Credits, _game.ActiveMenu);

        _game.Host.Run(2);
        Assert.Equal(MenuType.Settings, _game.ActiveMenu);
    }

    /// <summary>After 20 seconds, the credits would close again, and the settings with them.</summary>
    [Fact]
    public void CreditsThatWereClosedWithTheirButtonCloseNoOtherMenu()
    {
        _game.ShowMenu(MenuType.Settings);
        _game.ShowMenu(MenuType.Credits);
        _game.Tap(_game.GetMenu<CreditsMenu>().BackButton);
        _game.Host.Run(25);
        Assert.Equal(MenuType.Settings, _game.ActiveMenu);
    }

    /// <summary>A screenshot shows the bought land, or the whole screen if no land is bought.</summary>
    [Theory]
    [InlineData(false, 1920)]
    [InlineData(true, 379)]
    public void TheHeightOfAScreenshotDependsOnTheBoughtLand(bool isAllBought, int expectedHeight)
    {
        // The flags are set directly on the tiles, so the result depends only on them and not on
        // the land that a new game starts with.
        Array.ForEach(_game.Pool.GetGroup(GameMatcher.Tile).Entities, tile => tile.tile.data.isBought = isAllBought);
        var screenshot = TakeScreenshot();
        Assert.Equal(1080, screenshot.Width);
        Assert.Equal(expectedHeight, screenshot.Height);
    }

    [Fact]
    public void RepeatedScreenshotsShareASingleTexture() => Assert.Same(TakeScreenshot(), TakeScreenshot());

    /// <summary>
    /// A small farm is shown with the meadow beside it, so the screenshot has the shape of the window. The screenshot of a large farm has
    /// an even wider shape.
    /// </summary>
    [Theory]
    [InlineData(1280, 800, false, 1200)]
    [InlineData(2560, 1080, false, 810)]
    [InlineData(1280, 800, true, 628)]
    public void AScreenshotHasTheShapeOfAWideWindow(int windowWidth, int windowHeight, bool isAllBought, int expectedHeight)
    {
        // The width is fixed at 1920, so the height follows from the window: 1920 * 800 / 1280 =
        // 1200 and 1920 * 1080 / 2560 = 810. With all land bought, 628 is less than 1200, so that
        // picture is wider than its window.
        Rendering.SetWindow(windowWidth, windowHeight);
        if (isAllBought)
        {
            _game.BuyAllTiles();
        }

        var screenshot = TakeScreenshot();
        Assert.Equal(1920, screenshot.Width);
        Assert.Equal(expectedHeight, screenshot.Height);
    }

    [Fact]
    public void CreditsStartImmediatelyInAWideWindowAndEndOffScreen()
    {
        Rendering.SetWindow(1280, 800);
        _game.Host.Run(1);
        _game.ShowMenu(MenuType.Credits);
        var credits = _game.GetMenu<CreditsMenu>().Credits.UiTransform;
        _game.Host.Run(1);

        // After a second, the first lines are in the lower half of the screen.
        Assert.InRange(credits.ToScreen(credits.Area).Top, 400, 800);

        _game.Host.Run(18);

        // After 19 seconds, the last lines are near the upper edge.
        Assert.InRange(credits.ToScreen(credits.Area).Y, Screen.Height - 600, Screen.Height);
        // This makes 21 seconds in total, so the credits have closed. They were opened from the
        // farm and not from the settings, so the farm is active again.
        _game.Host.Run(2);
        Assert.Equal(MenuType.InGame, _game.ActiveMenu);
    }

    [Fact]
    public void AFailedScreenshotDoesNotChangeTheFarm()
    {
        // Without the grid configuration, taking a screenshot must fail.
        _game.Pool.gridEntity!.RemoveGridConfig();
        Assert.ThrowsAny<Exception>(Screenshot.Instance().Take);
        // The flag must be reset even if an exception ends the screenshot early.
        Assert.False(Screenshot.isTakingScreenshot);
        Assert.Equal(MenuType.InGame, _game.ActiveMenu);
    }

    [Fact]
    public void AScreenshotCanBeShared()
    {
        // The screenshot shows the whole screen if no land is bought.
        Array.ForEach(_game.Pool.GetGroup(GameMatcher.Tile).Entities, static tile => tile.tile.data.isBought = false);
        // Unlike the other tests, this one uses the button, so it also covers the way to the menu
        // for sharing.
        _game.Tap(_game.GetMenu<InGameMenu>().ScreenshotButton);
        _game.WaitForMenuAnimation();
        Assert.False(Screenshot.isTakingScreenshot);
        Assert.Equal(MenuType.ScreenshotShare, _game.ActiveMenu);

        _game.Tap("Share");
        var file = Assert.Single(_game.Host.ShownFiles);
        Assert.EndsWith("Orchado.png", file);

        _game.WaitForMenuAnimation();
        // The message must name the folder, so that the player can find the file.
        Assert.Contains(_game.GetVisibleTexts(), text => text.Contains(Path.GetDirectoryName(file)!, StringComparison.Ordinal));
    }

    /// <summary>
    /// Take hands over its result through the UI context, not as a return value. The image is read
    /// immediately afterwards, so it must be complete when Take returns.
    /// </summary>
    private static Texture TakeScreenshot()
    {
        Screenshot.Instance().Take();
        return UiUtils.uiContext.GetValue<Sprite>("screenshotshare.image")!.Texture;
    }
}
