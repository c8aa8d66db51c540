/*
 * Drives the dialog manager through additions, taps, dismissals and simulated time, and checks the
 * open dialog, the names in the queue and the recorded events. Result callbacks and analytics
 * write to the same RecordedEvents list, which makes their relative order visible. Some checks
 * follow an addition directly, because a dialog becomes current without a frame having to run.
 * Others first let the host run, to prove that something does not happen later.
 */
using Nexo;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.Compliance.UI;
using Xunit;

namespace Framework.Tests.Compliance.UI;

/// <summary>Tests in which order dialogs open, and when their results arrive.</summary>
public sealed class DialogQueueTests : DialogTest
{
    [Fact]
    public void UrgentDialogsAreShownFirst()
    {
        // Nothing is open yet, so the terms open at once and the next two dialogs have to wait.
        Dialogs.EnqueueTOSDialog(isLegalAmendedSinceClientAccepts: false, result => RecordedEvents.Add($"terms {result.ResultType}"));
        Dialogs.EnqueueGDPRDialog(ConsentStatus.NoResponse, result => RecordedEvents.Add($"consent {result.Consent}"), allowDeny: true);
        Dialogs.EnqueueVPPADialog(result => RecordedEvents.Add($"videos {result.ResultType}"));
        Assert.IsType<TOSDialog>(Dialogs.Current);

        // The video notice is more urgent than the consent dialog, which was added first.
        Assert.Equal(["VPPADialog", "GDPRDialog"], Dialogs.GetQueuedDialogNames());
        Assert.True(Dialogs.HasPendingDialog);

        // The terms and the video notice have the same button.
        Tap("ACCEPT");
        // Tap lets half a second pass before it searches for the caption. By then the terms have
        // closed, and the button found belongs to the video notice.
        Tap("ACCEPT");
        Tap("Decline");
        // The whole list is compared. It therefore also proves that these three dialogs send no
        // "closed" event, unlike the deletion dialog in the next test.
        Assert.Equal(
            ["opened TOSDialog", "terms Success", "opened VPPADialog", "videos Success", "opened GDPRDialog", "consent Deny"],
            RecordedEvents);
        Assert.Null(Dialogs.Current);
        Assert.False(Dialogs.HasPendingDialog);
        Assert.Empty(GetVisibleLabels());
    }

    [Fact]
    public void AResultArrivesAfterTheDialogHasClosed()
    {
        Dialogs.EnqueueDeletePersonalDataDialog(
            _ =>
            {
                // The state is recorded inside the callback, because the next dialog is already
                // open when Tap returns.
                RecordedEvents.Add(Dialogs.Current == null ? "no dialog is open" : "a dialog is open");
                // Adding a dialog from within a result callback must work. The new dialog even
                // opens before the "closed" event of the old one is sent.
                Dialogs.EnqueueDeletePersonalDataConfirmationDialog(onResult: null, onDismiss: null);
            },
            onDismiss: null);
        Tap("YES");

        // The analytics event about the closed dialog is sent after the result.
        Assert.Equal(
            ["no dialog is open", "opened DeletePersonalDataConfirmationDialog", "closed DeletePersonalDataDialog"], RecordedEvents[^3..]);
    }

    /// <summary>The dialog appears after 0.3 seconds.</summary>
    [Fact]
    public void TheLoadingDialogAppearsOnlyIfLoadingTakesLong()
    {
        Dialogs.EnqueueLoading();
        // The two runs end at 0.2 and 0.4 seconds, on either side of the delay.
        Host.Run(0.2);
        Assert.False(Dialogs.HasPendingDialog);
        Assert.False(IsLoadingSheetVisible());
        Host.Run(0.2);
        Assert.True(IsLoadingSheetVisible());

        // The sheet is searched by its object name, as this dialog is recognised by its image and
        // not by a text. The root object has to exist even while no dialog is visible.
        static bool IsLoadingSheetVisible() =>
            SceneObject.Find("Compliance")!.GetAllInChildren<Image>().Any(static image => image.Object.Name == "sheet");
    }

    [Fact]
    public void AnyOtherDialogReplacesTheLoadingDialog()
    {
        Dialogs.EnqueueLoading();
        // No time passes between the two calls, so the loading dialog is replaced while it is
        // still waiting for its delay.
        Dialogs.EnqueueErrorDialog(ErrorType.Default);
        Assert.IsType<ErrorDialog>(Dialogs.Current);

        // The loading dialog is removed from the queue as well.
        Dialogs.EnqueueLoading();
        // The error dialog is still open, so both additions go to the queue. Only the terms may
        // remain there.
        Dialogs.EnqueueTOSDialog(isLegalAmendedSinceClientAccepts: false, onResult: null);
        Assert.Equal(["TOSDialog"], Dialogs.GetQueuedDialogNames());
    }

    [Fact]
    public void ADialogThatCannotBeShownDoesNotBlockTheQueue()
    {
        // Three failures follow one another: a dialog that cannot be built, a notice whose texts
        // throw, and a result callback that throws. After each, the queue has to move on.
        Dialogs.Enqueue(new BrokenDialog { OnResult = result => RecordedEvents.Add($"broken {result.ResultType}") });
        var noticeWithoutTexts = new TestNotice(static _ => throw new InvalidOperationException("No texts."));
        Dialogs.EnqueuePolicyChangeDialog(
            noticeWithoutTexts, onTapLink: null, onOpen: null, onDismiss: () => RecordedEvents.Add("notice over"));
        Dialogs.EnqueueTOSDialog(isLegalAmendedSinceClientAccepts: false, _ => throw new InvalidOperationException("The caller has gone."));
        Dialogs.EnqueueVPPADialog(null);
        // Both broken dialogs have been skipped without a single frame, and each still informs its
        // caller, as the checks at the end show.
        Assert.IsType<TOSDialog>(Dialogs.Current);

        // Accepting the terms runs the callback that throws. The video notice must open
        // nevertheless.
        Tap("ACCEPT");
        Assert.IsType<VPPADialog>(Dialogs.Current);
        Assert.Contains("broken Error", RecordedEvents);
        Assert.Contains("notice over", RecordedEvents);
    }

    /// <summary>Each attempt without a connection shows an error dialog, and then the same dialog again.</summary>
    [Fact]
    public void ConnectionErrorsKeepTheEnteredText()
    {
        Platform.IsOnline = false;
        Dialogs.EnqueueShowPersonalDataDialog(
            showEmailError: false, result => RecordedEvents.Add($"address {result.Email}"), onDismiss: null);
        WaitForDialogs();
        // The address is typed once, before the loop. The result at the end can contain it only if
        // it has survived all three errors.
        Host.Type("anna@farm.com");
        for (var i = 0; i < 3; i++)
        {
            Tap("SUBMIT");
            Assert.IsType<ErrorDialog>(Dialogs.Current);
            // The interrupted dialog is not listed in the queue while the error is shown, so
            // repeated attempts do not pile up copies of it.
            Assert.Empty(Dialogs.GetQueuedDialogNames());
            Tap("OK");
            Assert.IsType<ShowPersonalDataDialog>(Dialogs.Current);
        }

        Platform.IsOnline = true;
        Tap("SUBMIT");
        // Exactly one entry may match, so the three failed attempts must not have reported the
        // address.
        Assert.Single(RecordedEvents, "address anna@farm.com");
    }

    /// <summary>The loading dialog is shown during the deletion. The queue continues when this dialog closes.</summary>
    [Fact]
    public void TheQueueWaitsDuringAConfirmedDeletion()
    {
        Dialogs.EnqueueDeletePersonalDataConfirmationDialog(
            result => RecordedEvents.Add($"deletion {result.ResultType}"), () => RecordedEvents.Add("deletion cancelled"));
        Dialogs.EnqueueErrorDialog(ErrorType.Default);
        Tap("YES");
        // The result is the second to last event, because one more event is recorded after it.
        Assert.Equal("deletion Success", RecordedEvents[^2]);
        // The error dialog is still waiting, although nothing is open. The confirmed deletion
        // holds it back until the loading dialog has been dismissed.
        Assert.Null(Dialogs.Current);

        Dialogs.EnqueueLoading();
        Assert.IsType<LoadingDialog>(Dialogs.Current);
        Dialogs.Dismiss();
        Assert.IsType<ErrorDialog>(Dialogs.Current);
    }

    [Fact]
    public void AHeldQueueOpensNoDialogAndCanBeCleared()
    {
        Dialogs.EnqueueErrorDialog(ErrorType.Default);
        // Holding does not close the open error dialog. It keeps the video notice from following
        // when that dialog is dismissed.
        Dialogs.HoldQueue();
        Dialogs.EnqueueVPPADialog(null);
        Dialogs.Dismiss();
        // These frames give a dialog that ignores the hold the time to appear.
        WaitForDialogs();
        Assert.Null(Dialogs.Current);

        Dialogs.ClearQueue();
        Assert.Empty(Dialogs.GetQueuedDialogNames());
    }

    [Fact]
    public void DismissingADialogTwiceReportsOneResult()
    {
        Dialogs.EnqueueErrorDialog(ErrorType.Default, () => RecordedEvents.Add("error dismissed"));
        Dialogs.EnqueueTOSDialog(isLegalAmendedSinceClientAccepts: false, onResult: null);
        Dialogs.Dismiss();
        // No frame runs between the two calls. The second one must neither report the error again
        // nor close the terms that waited behind it.
        Dialogs.Dismiss();
        WaitForDialogs();
        Assert.Single(RecordedEvents, "error dismissed");
        Assert.IsType<TOSDialog>(Dialogs.Current);
    }

    /// <summary>
    /// The callback occupies the queue like a dialog. The next dialog opens 2.5 seconds after the callback has completed.
    /// </summary>
    [Fact]
    public void ACallbackCanTakeATurnInTheQueue()
    {
        // This stays null until the callback has its turn. If the queue did not call it, the
        // invocation below would throw and fail the test.
        Action? completeCallback = null;
        Dialogs.EnqueueCallback(complete => completeCallback = complete, dequeueExecutionDelayInSeconds: 2.5f);
        Dialogs.EnqueueVPPADialog(null);
        Host.Run(1);
        Assert.StartsWith("Callback_", ((DialogBaseAbstract)Dialogs.Current!).Name, StringComparison.Ordinal);

        // Completing the callback again has no effect.
        completeCallback!();
        completeCallback();
        // The runs end 2.4 and 2.6 seconds after completion, just before and just after the delay
        // of 2.5 seconds.
        Host.Run(2.4);
        Assert.Null(Dialogs.Current);
        Host.Run(0.2);
        Assert.IsType<VPPADialog>(Dialogs.Current);
    }

    [Fact]
    public void AMissingDialogRootIsReportedAndCanBeAddedLater()
    {
        // The constructor of the base class has already initialised the manager, so it is
        // destroyed first to start again without a root.
        Dialogs.Destroy();
        Platform.HasDialogRoot = false;
        Assert.Throws<InvalidOperationException>(Dialogs.Initialize);
        Dialogs.EnqueueTOSDialog(isLegalAmendedSinceClientAccepts: false, result => RecordedEvents.Add($"terms {result.ResultType}"));
        WaitForDialogs();
        // Without a root, the caller receives an error result instead of an exception, and no
        // "opened" event is recorded.
        Assert.Equal(["terms Error"], RecordedEvents);

        Platform.HasDialogRoot = true;
        Dialogs.Initialize();
        Dialogs.EnqueueTOSDialog(isLegalAmendedSinceClientAccepts: false, onResult: null);
        Assert.IsType<TOSDialog>(Dialogs.Current);
    }

    /// <summary>
    /// Fails while it builds its scene objects. It needs a constructor without parameters, because
    /// the Enqueue extension for test dialogs demands one.
    /// </summary>
    private sealed class BrokenDialog : TestDialog<Result>
    {
        protected override UiBuilder Build() => throw new InvalidOperationException("The carpenter is ill.");
    }
}
