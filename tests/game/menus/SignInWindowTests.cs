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

/// <summary>Tests the dialogs for signing in and changing the account, with the complete backend.</summary>
public sealed class SignInWindowTests : IDisposable
{
    /// <summary>Dialogs ignore taps for a moment after they open, because of double clicks. This is the time to wait, in seconds.</summary>
    private const double Pause = 0.6;
    private readonly PlayedGame _game = new();

    public SignInWindowTests()
    {
        DeveloperPanel.Listen();
        _game.Host.PressKeys(Key.Developer);
        _game.Tap("Account");
        _game.Tap("Become a player of the identity service");
        _game.See("known to this device alone");
    }

    private static AuthenticationFlowBase Flow => ServiceLocator.Instance.GetService<IQdkService>().Qdk!.Get<AuthenticationFlowBase>();

    private static long? Player => Flow.Account?.GameAccount?.PlayerId.Value;

    /// <summary>The object that the verification task tells the player to touch.</summary>
    private static string Wanted =>
        Scene.FindAll<Label>().Select(static label => label.Text).Single(static text => text.StartsWith("Touch the ", StringComparison.Ordinal))["Touch the ".Length..^1];

    public void Dispose() => _game.Dispose();

    [Fact]
    public void AnAddressIsAddedWithTheCodeFromALetter()
    {
        _game.Tap("Add an e-mail address");
        _game.See("Your e-mail");
        Write("ada");
        _game.See("This is not a valid e-mail address.");
        Write("@farm.example");
        Answer("New account", "Create it");

        _game.See("Your code");
        Write("12x");
        _game.See("We have sent you a new one.");
        Answer("Send again", "Send again");
        _game.See("We have sent you a new code.");
        Answer("Mailbox", "Mailbox");
        Answer("Use it", "Use it");
        Answer("Continue", "Continue");
        _game.See("Add an e-mail address: done.");
        _game.See("ada@farm.example");
    }

    [Fact]
    public void WhoseLoginHasAnotherAccountChoosesBetweenTheTwo()
    {
        _game.Tap("Add the network");
        Answer("Ada Appleyard", "Ada Appleyard");
        _game.See("Add the network: done.");
        var first = Player;
        _game.Tap("As somebody new");
        _game.See("As somebody new: done.");
        var second = Player;

        _game.Tap("Add the network");
        Answer("Two accounts", "Keep it");
        _game.See("Add the network: Canceled");
        Assert.Equal(second, Player);

        _game.Tap("Add the network");
        Answer("Ada Appleyard", "Ada Appleyard");
        Answer("Two accounts", "Switch");
        _game.See("Add the network: done.");
        Assert.Equal(first, Player);
    }

    /// <summary>The address is valid, so its dialog closes before the choice appears.</summary>
    [Fact]
    public void AnAddressWithAnotherAccountLeadsToTheSameChoice()
    {
        AddAddress();
        var first = Player;
        _game.Tap("As somebody new");
        _game.See("As somebody new: done.");
        _game.Tap("Add an e-mail address");
        _game.See("Your e-mail");
        Write("ada@farm.example");
        EnterCode();
        Answer("Two accounts", "Switch");
        _game.See("Add an e-mail address: done.");
        Assert.Equal(first, Player);
    }

    /// <summary>Some countries require a second confirmation.</summary>
    [Fact]
    public void WhoWantsNewsInGermanyIsAskedTwice()
    {
        _game.Tap("Add an e-mail address");
        _game.See("Your e-mail");
        Write("ada@farm.de");
        Answer("New account", "Send me e-mails with news and offers");
        _game.Tap("Create it");
        Answer("Is that right?", "Yes, please");
        _game.See("Your code");
    }

    [Fact]
    public void ANetworkWithoutAnAnswerCanBeAskedAgain()
    {
        _game.World.Faults.Add(new Fault(FaultKind.Refusing) { Address = "people.example", Times = 1 });
        _game.Tap("Add the network");
        Answer("The practice network does not respond.", "Try again");
        Answer("Cleo Clover", "Cleo Clover");
        _game.See("Add the network: done.");
    }

    /// <summary>The start of the game and other background work must not wait for the player.</summary>
    [Fact]
    public void OnlyWhoAskedForSomethingIsAskedBack()
    {
        _game.World.Faults.Add(new Fault(FaultKind.Challenge) { Times = 2 });
        var refresh = Flow.RefreshLogin();
        _game.AwaitServers(() => refresh.IsCompleted);
        Assert.Equal(IdentityError.Canceled, refresh.Result.ErrorValue.IdentityError);

        _game.Tap("As before");
        Answer("Is it you?", "Solve a small task");
        _game.See("Touch the ");
        _game.Host.Run(Pause);
        _game.Tap(SceneObject.Find("things")!.Children.First(static thing => thing.Name != Wanted).Name);
        _game.See("Here is another task.");
        _game.Host.Run(Pause);
        _game.Tap(Wanted);
        _game.See("As before: done.");
    }

    /// <summary>Escape returns to the farm from every dialog, and the player keeps their account.</summary>
    [Theory]
    [InlineData("Add an e-mail address", "Your e-mail")]
    [InlineData("Add the network", "Who are you?")]
    public void WhoClosesAQuestionHasGivenUp(string wish, string question)
    {
        var before = Player;
        _game.Tap(wish);
        _game.See(question);
        _game.Host.RunFrames(3);
        _game.Host.PressKeys(Key.Back);
        _game.See($"{wish}: Canceled");
        Assert.Equal(before, Player);
    }

    private void AddAddress()
    {
        _game.Tap("Add an e-mail address");
        _game.See("Your e-mail");
        Write("ada@farm.example");
        Answer("New account", "Create it");
        EnterCode();
        _game.See("Add an e-mail address: done.");
    }

    private void EnterCode()
    {
        Answer("Mailbox", "Mailbox");
        Answer("Use it", "Use it");
        Answer("Continue", "Continue");
    }

    private void Write(string text)
    {
        _game.Host.Run(Pause);
        _game.Host.Type(text);
        _game.Host.PressKeys(Key.Enter);
    }

    private void Answer(string seen, string answer)
    {
        _game.See(seen);
        _game.Host.Run(Pause);
        _game.Tap(answer);
    }
}
