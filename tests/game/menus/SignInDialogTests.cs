using Backend;
using Game.Tests.Menus;
using Nexo;
using Quenza.Authentication;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Qdk;
using Vrelworks.Orchado;
using Xunit;
using AuthenticationFlowBase = Quenza.Authentication.V2.AuthenticationFlowBase;

namespace Game.Tests.SignIn;

/// <summary>Tests the dialogs for signing in and changing the account, using the complete backend.</summary>
public sealed class SignInDialogTests : IDisposable
{
    /// <summary>
    /// How long to wait before tapping in a new dialog, in seconds. Dialogs ignore taps right after they open, so that a double click does
    /// not press one of their buttons.
    /// </summary>
    private const double DoubleClickPause = 0.6;

    private readonly HeadlessGame _game = new();

    public SignInDialogTests()
    {
        DeveloperPanel.Initialize();
        _game.Host.PressKeys(Key.DeveloperConsole);
        _game.Tap("Account");
        _game.Tap("Create an account at the identity service");
        _game.WaitForText("known only on this device");
    }

    private static AuthenticationFlowBase Flow => ServiceLocator.Instance.GetService<IQdkService>().Qdk!.Get<AuthenticationFlowBase>();

    private static long? Player => Flow.Account?.GameAccount?.PlayerId.Value;

    /// <summary>The object that the verification task tells the player to touch.</summary>
    private static string RequestedObject
    {
        get
        {
            const string Prefix = "Touch the ";
            var texts = Scene.FindAll<Label>().Select(static label => label.Text);
            return texts.Single(static text => text.StartsWith(Prefix, StringComparison.Ordinal))[Prefix.Length..^1];
        }
    }

    public void Dispose() => _game.Dispose();

    [Fact]
    public void AnAddressIsAddedWithTheCodeFromAnEmail()
    {
        _game.Tap("Add an e-mail address");
        _game.WaitForText("Your e-mail");
        TypeAndConfirm("ada");
        _game.WaitForText("This is not a valid e-mail address.");
        TypeAndConfirm("@farm.example");
        WaitAndTap("Use this address?", "Use it");

        _game.WaitForText("Your code");
        TypeAndConfirm("12x");
        _game.WaitForText("We have sent you a new one.");
        WaitAndTap("Send again", "Send again");
        _game.WaitForText("We have sent you a new code.");
        WaitAndTap("Mailbox", "Mailbox");
        WaitAndTap("Use it", "Use it");
        WaitAndTap("Continue", "Continue");
        _game.WaitForText("Add an e-mail address: done.");
        _game.WaitForText("ada@farm.example");
    }

    [Fact]
    public void ThePlayerChoosesIfALoginBelongsToAnotherAccount()
    {
        _game.Tap("Add the social network");
        WaitAndTap("Ada Appleyard", "Ada Appleyard");
        _game.WaitForText("Add the social network: done.");
        var firstPlayer = Player;
        _game.Tap("As a new player");
        _game.WaitForText("As a new player: done.");
        var secondPlayer = Player;

        // Ada is still signed in to the social network, where her login belongs to the first player.
        _game.Tap("Add the social network");
        WaitAndTap("Two accounts", "Keep it");
        _game.WaitForText("Add the social network: Canceled");
        Assert.Equal(secondPlayer, Player);

        // Keeping the account has signed Ada out of the social network, so she must choose her login again.
        _game.Tap("Add the social network");
        WaitAndTap("Ada Appleyard", "Ada Appleyard");
        WaitAndTap("Two accounts", "Switch");
        _game.WaitForText("Add the social network: done.");
        Assert.Equal(firstPlayer, Player);
    }

    /// <summary>The address is valid, so its dialog closes before the choice appears.</summary>
    [Fact]
    public void ThePlayerChoosesIfAnAddressBelongsToAnotherAccount()
    {
        AddAddress();
        var firstPlayer = Player;
        _game.Tap("As a new player");
        _game.WaitForText("As a new player: done.");
        _game.Tap("Add an e-mail address");
        _game.WaitForText("Your e-mail");
        TypeAndConfirm("ada@farm.example");
        EnterCode();
        WaitAndTap("Two accounts", "Switch");
        _game.WaitForText("Add an e-mail address: done.");
        Assert.Equal(firstPlayer, Player);
    }

    [Fact]
    public void AnAddressOfAnotherAccountCannotReplaceTheCurrentOne()
    {
        AddAddress();
        _game.Tap("As a new player");
        _game.WaitForText("As a new player: done.");
        AddAddress("bruno@farm.example");
        _game.Tap("Change the e-mail address");
        _game.WaitForText("New address");
        TypeAndConfirm("ada@farm.example");
        _game.WaitForText("This address belongs to another account.");
    }

    /// <summary>Some countries require a second confirmation.</summary>
    [Fact]
    public void SubscribingToNewsInGermanyRequiresConfirmation()
    {
        _game.Tap("Add an e-mail address");
        _game.WaitForText("Your e-mail");
        TypeAndConfirm("ada@farm.de");
        WaitAndTap("Use this address?", "Send me e-mails with news and offers");
        _game.Tap("Use it");
        WaitAndTap("Is that right?", "Yes, please");
        _game.WaitForText("Your code");
    }

    [Fact]
    public void SigningInCanBeRepeatedIfTheNetworkDoesNotRespond()
    {
        // The first request to the social network fails.
        _game.Backend.Faults.Add(new Fault(FaultKind.Refusing) { Address = "people.example", Times = 1 });
        _game.Tap("Add the social network");
        WaitAndTap("The social network is not responding.", "Try again");
        WaitAndTap("Cleo Clover", "Cleo Clover");
        _game.WaitForText("Add the social network: done.");
    }

    /// <summary>The request fails after the player has completed two further dialogs, which also have the keyboard focus.</summary>
    [Fact]
    public void AnAddressCanBeSubmittedAgainWithTheKeyboard()
    {
        _game.Backend.Faults.Add(new Fault(FaultKind.Refusing) { Address = "account/attach", Times = 1 });
        _game.Tap("Add an e-mail address");
        _game.WaitForText("Your e-mail");
        TypeAndConfirm("ada@farm.example");
        WaitAndTap("Use this address?", "Use it");
        EnterCode();
        _game.WaitForText("That did not work.");
        TypeAndConfirm("");
        _game.WaitForText("Use this address?");
    }

    /// <summary>Startup and other background work must not wait for the player.</summary>
    [Fact]
    public void OnlyActionsOfThePlayerOpenDialogs()
    {
        // The backend requires a verification at the next two logins.
        _game.Backend.Faults.Add(new Fault(FaultKind.Challenge) { Times = 2 });
        var refresh = Flow.RefreshLogin();
        _game.WaitForBackend(() => refresh.IsCompleted);
        Assert.Equal(IdentityError.Canceled, refresh.Result.ErrorValue.IdentityError);

        _game.Tap("As the last player");
        WaitAndTap("Is this you?", "Solve a small task");
        _game.WaitForText("Touch the ");
        _game.Host.Run(DoubleClickPause);
        _game.Tap(SceneObject.Find("things")!.Children.First(static thing => thing.Name != RequestedObject).Name);
        _game.WaitForText("Here is another task.");
        _game.Host.Run(DoubleClickPause);
        _game.Tap(RequestedObject);
        _game.WaitForText("As the last player: done.");
    }

    /// <summary>Escape returns to the farm from every dialog, and the player keeps their account.</summary>
    [Theory]
    [InlineData("Add an e-mail address", "Your e-mail")]
    [InlineData("Add the social network", "Who are you?")]
    public void ClosingADialogCancelsTheAction(string action, string dialogTitle)
    {
        var playerBefore = Player;
        _game.Tap(action);
        _game.WaitForText(dialogTitle);
        _game.Host.RunFrames(3);
        _game.Host.PressKeys(Key.Escape);
        _game.WaitForText($"{action}: Canceled");
        Assert.Equal(playerBefore, Player);
    }

    private void AddAddress(string address = "ada@farm.example")
    {
        _game.Tap("Add an e-mail address");
        _game.WaitForText("Your e-mail");
        TypeAndConfirm(address);
        WaitAndTap("Use this address?", "Use it");
        EnterCode();
        _game.WaitForText("Add an e-mail address: done.");
    }

    private void EnterCode()
    {
        WaitAndTap("Mailbox", "Mailbox");
        WaitAndTap("Use it", "Use it");
        WaitAndTap("Continue", "Continue");
    }

    private void TypeAndConfirm(string text)
    {
        _game.Host.Run(DoubleClickPause);
        _game.Host.Type(text);
        _game.Host.PressKeys(Key.Enter);
    }

    private void WaitAndTap(string expectedText, string buttonName)
    {
        _game.WaitForText(expectedText);
        _game.Host.Run(DoubleClickPause);
        _game.Tap(buttonName);
    }
}
