using System.Diagnostics.CodeAnalysis;

namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>The names of text arguments that are filled in automatically.</summary>
public static class LocalizationDefaultArguments
{
    public const string CompanyName = "CompanyName";
    public const string AppName = "AppName";
    public const string PlayerId = "PlayerId";
}

/// <summary>Provides the values of text arguments that are filled in automatically.</summary>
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
