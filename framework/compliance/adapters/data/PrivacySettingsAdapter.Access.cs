/*
 * Drives the dialogs through which players see their stored data. The e-mail and code dialogs both
 * report to HandleAccessDialogResult, which picks the next request or dialog from the returned
 * state. Server responses then enqueue the following dialog, so the flow advances through
 * callbacks and keeps no progress in fields: the e-mail address travels in the dialog result. The
 * same goBack action is handed through every step, and runs directly when a dialog ends without
 * success.
 */
using System.Net;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Error;
using Vrelworks.Framework.Services.Compliance.UI;
using Names = Vrelworks.Framework.Services.Compliance.ComplianceServiceConsts.Analytics;

namespace Vrelworks.Framework.Services.Compliance;

/// <content>
/// Access to the player's data. The player enters an e-mail address, then the code that is sent to it, and receives their data.
/// </content>
public sealed partial class PrivacySettingsAdapter
{
    private void EnqueueEmailDialog(IDialogManager dialogManager, Action goBack, bool isEmailUnknown = false) =>
        dialogManager.EnqueueShowPersonalDataDialog(
            isEmailUnknown, result => HandleAccessDialogResult(result, dialogManager, goBack), goBack);

    private void EnqueueCodeDialog(string email, IDialogManager dialogManager, Action goBack, bool isCodeRejected = false) =>
        dialogManager.EnqueueShowPersonalDataConfirmationDialog(
            email, isCodeRejected, result => HandleAccessDialogResult(result, dialogManager, goBack), goBack);

    private void HandleAccessDialogResult(ShowPersonalDataDialogResult result, IDialogManager dialogManager, Action goBack)
    {
        if (result.ResultType != ResultType.Success)
        {
            logger.Debug("ShowPersonalData Dialog has dismissed with result {0}", result.ResultType);
            goBack();
            return;
        }

        switch (result.State)
        {
            case ShowPersonalDataState.SubmitEmail:
                Track(Names.ShowPersonalData, Names.SubmitEmail);
                dialogManager.EnqueueLoading();
                // The code dialog opens only after the server has accepted the address, and a
                // failure ends in the error dialog.
                Rest.PostShowPersonalData(result.Email!, _ => EnqueueCodeDialog(result.Email!, dialogManager, goBack), HandleRequestError);
                break;
            case ShowPersonalDataState.SubmitCode:
                Track(Names.ShowPersonalData, Names.SubmitCode);
                dialogManager.EnqueueLoading();
                Rest.PostVerifyMail(
                    result.Email!, result.Code!, _ => dialogManager.EnqueueShowPersonalDataSuccessDialog(goBack), HandleVerificationError);
                break;
            // Sends nothing itself. A request goes out only once the address is submitted again.
            case ShowPersonalDataState.RequestNewCode:
                Track(Names.ShowPersonalData, Names.RequestNewCode);
                EnqueueEmailDialog(dialogManager, goBack);
                break;
            // Must stay above the unguarded case, which takes the null or empty address. With a
            // known address, the code dialog opens without a request.
            case ShowPersonalDataState.EnterCode when !string.IsNullOrEmpty(result.Email):
                Track(Names.ShowPersonalData, Names.EnterCode);
                EnqueueCodeDialog(result.Email, dialogManager, goBack);
                break;
            case ShowPersonalDataState.EnterCode:
                // The dialog does not know the player's e-mail address, but the backend may have stored it.
                Track(Names.ShowPersonalData, Names.EnterCode);
                dialogManager.EnqueueLoading();
                Rest.PostGetUserData(data => HandleUserData(data, dialogManager, goBack), HandleRequestError);
                break;
            default:
                // A new state needs its own case, or it ends here.
                throw new InvalidOperationException($"Unhandled ShowPersonalData State: {result.State}");
        }

        // Status 403 means a rejected code, so the player can retry with the same address. Other
        // errors, such as 500, lead to the error dialog.
        void HandleVerificationError(URApiError error)
        {
            if (error.StatusCode == (long)HttpStatusCode.Forbidden)
            {
                EnqueueCodeDialog(result.Email!, dialogManager, goBack, isCodeRejected: true);
            }
            else
            {
                HandleRequestError(error);
            }
        }

        void HandleRequestError(URApiError error)
        {
            logger.Error("Cannot request the player's data: " + error.ErrorMessage);
            dialogManager.EnqueueErrorDialog(ErrorType.Default, goBack);
        }
    }

    private void HandleUserData(ComplianceResponseBase userData, IDialogManager dialogManager, Action goBack)
    {
        // Missing user data, a missing entry and an empty address all take the else branch, where
        // the player is asked for the address.
        if (userData.Userdata?.GetValueOrDefault("email") is string { Length: > 0 } email)
        {
            logger.Debug("The backend has stored an e-mail address of the player.");
            EnqueueCodeDialog(email, dialogManager, goBack);
        }
        else
        {
            logger.Debug("No email or UserData has found in UserData. Falling back to default dialog.");
            EnqueueEmailDialog(dialogManager, goBack, isEmailUnknown: true);
        }
    }

    /// <summary>
    /// Without an analytics binding, the event is dropped and the flow continues.
    /// </summary>
    private void Track(string type, string step) => AnalyticsBinding?.Track(type, step);
}
