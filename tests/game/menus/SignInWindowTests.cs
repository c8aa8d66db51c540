/*
 * Plays sign-in and account changes through the game's own windows, from adding an address or a
 * social login to switching accounts, and checks the texts and the player that result. The
 * constructor opens the account panel and creates an account known only on this device, and each
 * test goes on from there. Tests tap entries of that panel and reply through Answer and Write,
 * which pause before they act. Player reads the current account from the running game, so tests
 * can compare it before and after.
 */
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

/// <summary>What a player sees who signs in or changes his account, before the whole backend.</summary>
public sealed class SignInWindowTests : IDisposable
{
    /// <summary>Who reads does not touch the next window with the second half of a double click.</summary>
    private const double Pause = 0.6;
    /// <summary>
    /// Field initializers run before the constructor body, so the game already exists when the
    /// constructor presses its first key.
    /// </summary>
    private readonly PlayedGame _game = new();

    /// <summary>
    /// xUnit creates a new instance for each test case, each row of a theory included, so no test
    /// inherits an account from another.
    /// </summary>
    public SignInWindowTests()
    {
        DeveloperPanel.Initialize();
        _game.Host.PressKeys(Key.Developer);
        _game.Tap("Account");
        _game.Tap("Create an account at the identity service");
        _game.See("known only on this device");
    }

    private static AuthenticationFlowBase Flow => ServiceLocator.Instance.GetService<IQdkService>().Qdk!.Get<AuthenticationFlowBase>();

    /// <summary>
    /// Read anew at each access, so a test must copy it to a local before an action that may switch
    /// accounts. It is null while there is no game account.
    /// </summary>
    private static long? Player => Flow.Account?.GameAccount?.PlayerId.Value;

    /// <summary>What the small task asks for.</summary>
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
        _game.Tap("Add the social network");
        Answer("Ada Appleyard", "Ada Appleyard");
        _game.See("Add the social network: done.");
        var first = Player;
        _game.Tap("As a new player");
        _game.See("As a new player: done.");
        var second = Player;

        // The login chosen above is still active, so the choice between accounts comes up without
        // asking who the player is.
        _game.Tap("Add the social network");
        Answer("Two accounts", "Keep it");
        _game.See("Add the social network: Canceled");
        Assert.Equal(second, Player);

        _game.Tap("Add the social network");
        // After "Keep it" the login has to be picked again before the two accounts are offered.
        Answer("Ada Appleyard", "Ada Appleyard");
        Answer("Two accounts", "Switch");
        _game.See("Add the social network: done.");
        Assert.Equal(first, Player);
    }

    /// <summary>The address is right then, so its window gives way to the choice.</summary>
    [Fact]
    public void AnAddressWithAnotherAccountLeadsToTheSameChoice()
    {
        AddAddress();
        var first = Player;
        _game.Tap("As a new player");
        _game.See("As a new player: done.");
        _game.Tap("Add an e-mail address");
        _game.See("Your e-mail");
        Write("ada@farm.example");
        // The address already has an account, so no "New account" question comes before the code.
        EnterCode();
        Answer("Two accounts", "Switch");
        _game.See("Add an e-mail address: done.");
        Assert.Equal(first, Player);
    }

    /// <summary>Some countries demand it.</summary>
    [Fact]
    public void WhoWantsNewsInGermanyIsAskedTwice()
    {
        _game.Tap("Add an e-mail address");
        _game.See("Your e-mail");
        Write("ada@farm.de");
        Answer("New account", "Send me e-mails with news and offers");
        // The window is already open and its pause is over, so a plain tap is enough.
        _game.Tap("Create it");
        Answer("Is that right?", "Yes, please");
        _game.See("Your code");
    }

    [Fact]
    public void ANetworkWithoutAnAnswerCanBeAskedAgain()
    {
        // Only one request is refused, so "Try again" gets through.
        _game.World.Faults.Add(new Fault(FaultKind.Refusing) { Address = "people.example", Times = 1 });
        _game.Tap("Add the social network");
        Answer("The practice network is not responding.", "Try again");
        Answer("Cleo Clover", "Cleo Clover");
        _game.See("Add the social network: done.");
    }

    /// <summary>A start, or anything else that goes on by itself, must not wait for an answer.</summary>
    [Fact]
    public void OnlyWhoAskedForSomethingIsAskedBack()
    {
        // One challenge is for the refresh, which must end as canceled without a question, and the
        // other for the login that the player taps below.
        _game.World.Faults.Add(new Fault(FaultKind.Challenge) { Times = 2 });
        var refresh = Flow.RefreshLogin();
        _game.AwaitServers(() => refresh.IsCompleted);
        Assert.Equal(IdentityError.Canceled, refresh.Result.ErrorValue.IdentityError);

        _game.Tap("As the last player");
        Answer("Is this you?", "Solve a small task");
        _game.See("Touch the ");
        _game.Host.Run(Pause);
        // Picks a wrong object on purpose. Wanted reads the label on the screen, so after the next
        // task appears it names the new object.
        _game.Tap(SceneObject.Find("things")!.Children.First(static thing => thing.Name != Wanted).Name);
        _game.See("Here is another task.");
        _game.Host.Run(Pause);
        _game.Tap(Wanted);
        _game.See("As the last player: done.");
    }

    /// <summary>Whatever is open, Escape leads back to the farm, and the player keeps his account.</summary>
    [Theory]
    [InlineData("Add an e-mail address", "Your e-mail")]
    [InlineData("Add the social network", "Who are you?")]
    public void WhoClosesAQuestionHasGivenUp(string wish, string question)
    {
        var before = Player;
        _game.Tap(wish);
        _game.See(question);
        _game.Host.RunFrames(3);
        _game.Host.PressKeys(Key.Back);
        // The wish is both the name of the tapped entry and the start of the message, so the
        // inline data must match both.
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

    /// <summary>
    /// Takes the code from the mailbox instead of typing it, and needs the code window to be open
    /// or about to open.
    /// </summary>
    private void EnterCode()
    {
        Answer("Mailbox", "Mailbox");
        Answer("Use it", "Use it");
        Answer("Continue", "Continue");
    }

    /// <summary>
    /// Types into whatever has the focus, after any text already there, and confirms with Enter.
    /// </summary>
    private void Write(string text)
    {
        _game.Host.Run(Pause);
        _game.Host.Type(text);
        _game.Host.PressKeys(Key.Enter);
    }

    /// <summary>
    /// Takes the expected text apart from the button, as in "Two accounts" and "Switch", since a
    /// window is often recognized by another text than the button's.
    /// </summary>
    private void Answer(string seen, string answer)
    {
        _game.See(seen);
        _game.Host.Run(Pause);
        _game.Tap(answer);
    }
}
