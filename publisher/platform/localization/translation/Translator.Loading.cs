using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Content.QLocalization;

public partial class Translator
{
    public override Result<LoadError> ReloadStrings(Locale? locale = null, string? bundleName = null)
    {
        locale ??= CurrentLocale;
        Log<Translator>.Trace("Reloading all strings for locale {0}.", locale.Code);

        // A single bundle replaces only the loaded bundle of the same name. Otherwise, all bundles are replaced.
        var localizers = bundleName != null && _localizers.TryGetValue(locale, out var loadedLocalizers) ? loadedLocalizers : [];
        if (bundleName != null)
        {
            localizers.Remove(bundleName);
        }

        if (FindPackagePaths(locale, out var paths) is { } pathError)
        {
            return pathError;
        }

        var isPreformatted = translatorSettings.GetLocaleFiles != null;
        foreach (var path in paths)
        {
            if (LoadStringsFromPath(localizers, path, locale, bundleName, isPreformatted) is { } loadError)
            {
                return loadError;
            }
        }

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
        else if (_localizers.TryGetValue(locale, out var bundles))
        {
            bundles.Remove(bundleName);
        }
    }

    /// <summary>Determines the paths of all packages. Returns an error, or null if successful.</summary>
    private Result<LoadError>? FindPackagePaths(Locale locale, out IEnumerable<string> paths)
    {
        if (translatorSettings.GetLocaleFiles is { } getLocaleFiles)
        {
            paths = getLocaleFiles(locale.Code);
            return null;
        }

        var error = ReadManifest(out var basePaths);
        paths = basePaths;
        return error;
    }

    /// <summary>Reads the base paths of all packages. Returns an error, or null if successful.</summary>
    private Result<LoadError>? ReadManifest(out List<string> paths)
    {
        paths = [];
        var manifest = localizationSettings.ManifestFile;
        var resourceResult = translatorSettings.FindResource!(manifest);
        if (!resourceResult.IsSuccessful)
        {
            return resourceResult;
        }

        try
        {
            using var reader = new StreamReader(resourceResult.Stream!);
            while (reader.ReadLine() is { } line)
            {
                if (line.Length > 0)
                {
                    paths.Add(line);
                }
            }

            return null;
        }
        catch (Exception e)
        {
            Log<Translator>.Error(e, "Could not load data from manifest stream: {0}", manifest);
            return Result<LoadError>.Error(LoadError.Unknown, "Could not read from stream: " + manifest, null, e);
        }
    }

    /// <summary>
    /// Loads a package file and adds its bundles to <paramref name="localizers"/>. Returns an error, or null if successful.
    /// </summary>
    private Result<LoadError>? LoadStringsFromPath(
        OrderedDictionary<string, ILocalizer> localizers, string path, Locale locale, string? bundleName, bool isPreformatted)
    {
        var fileName = path[(path.LastIndexOf('/') + 1)..];
        if (bundleName != null && bundleName != fileName)
        {
            return null;
        }

        var resource = isPreformatted ? path : $"{path}/{locale.Code}";
        Log<Translator>.Debug("Loading strings for locale {0}, bundle {1} from {2}.", locale.Code, bundleName, resource);
        var resourceResult = translatorSettings.FindResource!(resource);
        if (!resourceResult.IsSuccessful)
        {
            Log<Translator>.Warn(resourceResult.ErrorInfo?.Message);
            return resourceResult;
        }

        var localizer = localizers.GetValueOrDefault(fileName) ?? translatorSettings.CreateLocalizer(locale);
        var loadResult = LoadPackage(localizer, resourceResult.Stream!, resource);
        if (!loadResult.IsSuccessful)
        {
            UnloadStrings(locale, bundleName);
            return loadResult;
        }

        foreach (var bundle in localizer.GetBundles())
        {
            localizers[bundle] = localizer;
        }

        return null;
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
                return Result<LoadError>.Error(LoadError.InvalidFormat, "The package is damaged: " + resource, null, e);
            }
        }
    }
}
