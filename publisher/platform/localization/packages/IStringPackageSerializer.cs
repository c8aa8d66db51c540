using Quenza.Core.Util;

namespace Quenza.Content.QLocalization;

public enum DeserializationError
{
    NoError = 1,
    InvalidFormat = -1,
    WrongVersion = -2,
}

/// <summary>For which kind of languages a package is exported. It does not change the bytes.</summary>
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

/// <summary>Writes packages of texts and reads them.</summary>
public interface IStringPackageSerializer
{
    void Serialize(LocPackage inputPackage, Locale? locale, Stream outputStream, ExportVariant exportVariant);

    /// <summary>
    /// Reads a package, into another one where that is given. What is not a package may throw; nothing of it is taken over then.
    /// </summary>
    Result<LocPackage, DeserializationError> Deserialize(
        Stream? inputStream, string? bundleName, LocPackage? locPackage, ExportVariant exportVariant);
}
