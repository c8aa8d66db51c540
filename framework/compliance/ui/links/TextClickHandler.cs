/*
 * Connects the links of a label to the static DialogLinkHandler. It subscribes once on creation,
 * and on a tap looks for the dialog above the label to pass as sender.
 */
using Nexo;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>Passes taps on links in the label of the same scene object to <see cref="DialogLinkHandler"/>.</summary>
public sealed class TextClickHandler : Component
{
    private readonly Logger _logger = Logger.Factory.Create<TextClickHandler>();

    protected override void OnCreated()
    {
        if (Object.TryGet<Label>(out var label))
        {
            label.LinkClicked += HandleLinkClicked;
        }
        else
        {
            _logger.Error("TextClickHandler should be used with " + nameof(Label));
        }
    }

    private void HandleLinkClicked(string linkId)
    {
        var sender = Object.GetInParents<IDialogBase>();
        // A missing dialog is only logged; the link is still processed, with a null sender.
        if (sender == null)
        {
            _logger.Warn("There is no Dialog found as a parent of this object: " + Object.Name);
        }

        DialogLinkHandler.ProcessLinkId(linkId, sender);
    }
}
