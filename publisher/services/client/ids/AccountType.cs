namespace Quenza.Qdk.Services.Common;

/// <summary>Specifies whether an account belongs to a single player or can contain several players.</summary>
public enum AccountType
{
    SingleType = 0,
    MultiType = 1,
}

/// <summary>Converts account types to and from the names used by the services.</summary>
public static class AccountTypeConverter
{
    public const string SingleTypeString = "SINGLE";
    public const string MultiTypeString = "MULTI";

    public static string ToString(AccountType accountType) => accountType switch
    {
        AccountType.SingleType => SingleTypeString,
        AccountType.MultiType => MultiTypeString,
        _ => throw new ArgumentException("Invalid account type"),
    };

    public static AccountType FromString(string accountType) => accountType switch
    {
        SingleTypeString => AccountType.SingleType,
        MultiTypeString => AccountType.MultiType,
        _ => throw new ArgumentException("Invalid account type string"),
    };
}
