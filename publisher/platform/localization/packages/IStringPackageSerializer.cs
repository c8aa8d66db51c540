using Quenza.Core.Util;

namespace Quenza.Content.QLocalization;

public enum DeserializationError
{
    NoError = 1,
    InvalidFormat = -1,
    WrongVersion = -2,
}

/// <summary>The group of languages for which a localization package is exported. Has no effect on the content of the package.</summary>
public enum ExportVariant
{
    Basic = 0,
    Neutral = 1,
    Gendered = 2,
    Neuter = 3,
    Common = 4,
    Russian = 5,
    Polish = 6,
    Arabic = 7,
    Hindi = 8,
}

/// <summary>Reads and writes packages of localized strings.</summary>
public interface IStringPackageSerializer
{
    void Serialize(LocPackage inputPackage, Locale? locale, Stream outputStream, ExportVariant exportVariant);

    /// <summary>Reads a package, and merges it into <paramref name="locPackage"/> unless that is null.</summary>
    /// <remarks>Invalid data may cause an exception. In this case, <paramref name="locPackage"/> is not changed.</remarks>
    Result<LocPackage, DeserializationError> Deserialize(
        Stream? inputStream, string? bundleName, LocPackage? locPackage, ExportVariant exportVariant);
}
