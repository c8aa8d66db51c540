/*
 * Fills and empties `_localizers`, which the translation methods search by locale and then by
 * bundle name. A load takes package paths from a callback or the manifest, opens each package as a
 * stream, lets a localizer parse it, and registers that localizer under the bundles it reports.
 * Errors travel back as results, and the first one ends the load.
 */
using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Content.QLocalization;

public partial class Translator
{
    public override Result<LoadError> ReloadStrings(Locale? locale = null, string? bundleName = null)
    {
        locale ??= CurrentLocale;
        Log<Translator>.Trace("Reloading all strings for locale {0}.", locale.Code);

        // A full reload fills this separate dictionary, so the stored one stays in place if the
        // paths or a resource cannot be found. A package that fails to parse unloads it.
        var localizers = new OrderedDictionary<string, ILocalizer>();
        if (bundleName != null)
        {
            // The other bundles that are already loaded for the locale are kept.
            localizers = _localizers.GetValueOrDefault(locale) ?? localizers;
            // Without this removal, LoadStringsFromPath would find the old localizer and load the
            // file into it instead of creating another.
            localizers.Remove(bundleName);
        }

        var pathsResult = GetPackagePaths(locale);
        if (!pathsResult.IsSuccessful)
        {
            return pathsResult;
        }

        // Manifest paths are shared by all locales and still need the locale code, unlike those
        // from the callback.
        var doPathsContainLocale = translatorSettings.GetLocaleFiles != null;
        foreach (var path in pathsResult.SuccessValue)
        {
            var loadResult = LoadStringsFromPath(localizers, path, locale, bundleName, doPathsContainLocale);
            if (!loadResult.IsSuccessful)
            {
                return loadResult;
            }
        }

        // A full reload takes effect only here. After a reload of one bundle, this matters only if
        // the locale had no entry yet.
        _localizers[locale] = localizers;
        return Result<LoadError>.Success();
    }

    public override void UnloadStrings(Locale? locale = null, string? bundleName = null)
    {
        locale ??= CurrentLocale;
        if (bundleName == null)
        {
            _localizers.Remove(locale);
        }
        else if (_localizers.TryGetValue(locale, out var localizers))
        {
            // Other bundles from the same file have their own entries for the shared localizer, so
            // they stay available.
            localizers.Remove(bundleName);
        }
    }

    /// <summary>Returns the paths of all packages for a locale.</summary>
    private Result<IEnumerable<string>, LoadError> GetPackagePaths(Locale locale)
    {
        var getLocaleFiles = translatorSettings.GetLocaleFiles;
        return getLocaleFiles == null
            ? ReadManifest()
            : Result<IEnumerable<string>, LoadError>.Success(getLocaleFiles(locale.Code));
    }

    /// <summary>Reads the paths of all packages from the manifest, which contains one path per line.</summary>
    private Result<IEnumerable<string>, LoadError> ReadManifest()
    {
        var manifest = localizationSettings.ManifestFile;
        var resourceResult = translatorSettings.FindResource!(manifest);
        if (!resourceResult.IsSuccessful)
        {
            return Result<IEnumerable<string>, LoadError>.Error(resourceResult.ErrorInfo);
        }

        try
        {
            // The list is complete before the reader closes. A lazy sequence would read later,
            // outside this try block.
            var paths = new List<string>();
            using var reader = new StreamReader(resourceResult.Stream!);
            while (reader.ReadLine() is { } line)
            {
                if (line.Length > 0)
                {
                    paths.Add(line);
                }
            }

            return Result<IEnumerable<string>, LoadError>.Success(paths);
        }
        catch (Exception e)
        {
            Log<Translator>.Error(e, "Could not load data from manifest stream: {0}", manifest);
            return Result<IEnumerable<string>, LoadError>.Error(
                LoadError.Unknown, "Could not read from stream: " + manifest, exception: e);
        }
    }

    /// <summary>Loads a package file. For each bundle in the file, stores its localizer in <paramref name="localizers"/>.</summary>
    /// <param name="bundleName">The name of the only file to load, or null to load every file.</param>
    /// <param name="doesPathContainLocale">Whether the path already contains the locale code. Otherwise, the code is appended.</param>
    private Result<LoadError> LoadStringsFromPath(
        OrderedDictionary<string, ILocalizer> localizers, string path, Locale locale, string? bundleName, bool doesPathContainLocale)
    {
        // "ui/menu" gives "menu". Without a slash, LastIndexOf returns -1, so the slice starts at
        // 0 and keeps the whole path.
        var fileName = path[(path.LastIndexOf('/') + 1)..];
        if (bundleName != null && bundleName != fileName)
        {
            // Skipping counts as success because an error would end the caller's loop before it
            // reaches the requested file.
            return Result<LoadError>.Success();
        }

        // For the locale "th_TH", the manifest path "ui/menu" becomes "ui/menu/th_TH".
        var resourcePath = doesPathContainLocale ? path : $"{path}/{locale.Code}";
        Log<Translator>.Debug("Loading strings for locale {0}, bundle {1} from {2}.", locale.Code, bundleName, resourcePath);
        var resourceResult = translatorSettings.FindResource!(resourcePath);
        if (!resourceResult.IsSuccessful)
        {
            Log<Translator>.Warn(resourceResult.ErrorInfo?.Message);
            return resourceResult;
        }

        // If "a/menu" has registered a bundle named "menu", "b/menu" is loaded into the same
        // localizer.
        var localizer = localizers.GetValueOrDefault(fileName) ?? translatorSettings.CreateLocalizer(locale);
        var loadResult = LoadPackage(localizer, resourceResult.Stream!, resourcePath);
        if (!loadResult.IsSuccessful)
        {
            // Without a bundle name, this drops the locale's whole entry, including strings loaded
            // before this reload.
            UnloadStrings(locale, bundleName);
            return loadResult;
        }

        foreach (var bundle in localizer.GetBundles())
        {
            // Lookups use bundle names, not file names, so a file with several bundles needs an
            // entry for each.
            localizers[bundle] = localizer;
        }

        return Result<LoadError>.Success();
    }

    /// <summary>Loads a package. A damaged or truncated file counts as an invalid format.</summary>
    private static Result<LoadError> LoadPackage(ILocalizer localizer, Stream stream, string resource)
    {
        using (stream)
        {
            try
            {
                return localizer.LoadStringData(stream);
            }
            catch (Exception e)
            {
                return Result<LoadError>.Error(LoadError.InvalidFormat, "The package is damaged: " + resource, exception: e);
            }
        }
    }
}
