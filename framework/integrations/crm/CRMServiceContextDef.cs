/*
 * Validates the game's CRM settings in two steps: the CRM context must exist, and it must hold the
 * redeem code handlers under the expected key and type. The first failed step ends the check and
 * gives its reason, which is null on success.
 */
using Vrelworks.Framework.Core.Context;
using Context = Vrelworks.Framework.Services.CRM.CRMServiceConsts.Context;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.CRM;

/// <summary>Checks that the game has provided handlers that grant the contents of redeemed codes.</summary>
public class CRMServiceContextDef : ISubContextDef
{
    public void Init()
    {
    }

    public bool Validate(out string? notValidatedReason)
    {
        var settings = Settings.GetInstance();
        // Checked before the key, so that the reason tells a missing context from a missing entry.
        if (!settings.HasContext(Context.Name))
        {
            notValidatedReason = $"Context {Context.Name}is missing.";
            return false;
        }

        // Only presence and type matter here, so the dictionary itself is discarded.
        if (!settings.TryGet(Context.Name, Context.KeyRedeemCodeImplementations, out IDictionary<string, ICRMServiceRedeemCode>? _))
        {
            notValidatedReason = $"Problem on context parameters : [{Context.Name}]: [Missing:{Context.KeyRedeemCodeImplementations}],";
            return false;
        }

        notValidatedReason = null;
        return true;
    }
}
