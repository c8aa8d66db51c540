using System.Diagnostics.CodeAnalysis;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>Arguments of texts that are known to whoever asks for a text.</summary>
public static class LocalizationDefaultArguments
{
    public const string CompanyName = "CompanyName";
    public const string AppName = "AppName";
    public const string PlayerId = "PlayerId";
}

/// <summary>Knows what stands for them now.</summary>
public sealed class LocalizationDefaultArgumentProvider(ComplianceServiceInternalProvider serviceProvider, IPlatformLayer platformLayer)
{
    public bool TryGet(string argumentKey, [NotNullWhen(true)] out string? value)
    {
        value = argumentKey switch
        {
            LocalizationDefaultArguments.CompanyName => ComplianceServiceConsts.CompanyName,
            LocalizationDefaultArguments.AppName => platformLayer.AppName,
            LocalizationDefaultArguments.PlayerId => serviceProvider.User.GetUserId(),
            _ => null,
        };
        return value != null;
    }
}
