/*
 * Builds 50 packages of translated texts in memory, then times a translator that loads them and
 * formats one text with two parameters. Run serializes the packages once and keeps the byte
 * arrays; the translator asks for paths such as "7/texts", and a delegate turns each path into an
 * index into those arrays. The reload is measured first, so the strings have been loaded before
 * the translation is timed.
 */
using System.Globalization;
using Nexo;
using Quenza.Content.QLocalization;

namespace Benchmarks;

internal sealed class LocalizationTopic : Topic
{
    private const int PackageCount = 50;
    private const int TextsInPackage = 1000;

    private static readonly string Text = new('x', 100);

    public override string Name => "publisher texts: loading and formatting";

    public override void Run(ResultTable table)
    {
        using var host = new HeadlessHost();
        var selector = new LocaleSelector();
        var packages = Enumerable.Range(0, PackageCount).Select(CreatePackage).ToArray();
        var settings = new TranslatorSettings.Builder(
            new LocalizationSettings(),
            selector,
            path => OpenPackage(packages, path),
            static _ => Enumerable.Range(0, PackageCount).Select(static i => $"{i}/texts")).Build();
        var translator = new Translator(new LocalizationSettings(), settings);

        table.Measure($"load {PackageCount} packages of 100 KB", () => translator.ReloadStrings());
        var firstKey = CreateKey(packageNumber: 0, textNumber: 0);
        table.Measure("translate a text with two parameters", () =>
            translator.T("texts", "sale", translator.TK("texts", firstKey, 2), translator.TN("Ann", Gender.Feminine)));
    }

    /// <summary>
    /// The package number keeps keys apart, because all packages add to a bundle with the same
    /// name. Text 17 of package 3 gets the key "3 17".
    /// </summary>
    private static string CreateKey(int packageNumber, int textNumber) => $"{packageNumber} {textNumber}";

    /// <summary>Returns a package of translated texts. The path starts with the number of the package, such as "2/".</summary>
    private static StreamResult OpenPackage(byte[][] packages, string path)
    {
        // "7/texts" splits into "7" and "texts", so array 7 is opened. A path without a leading
        // number makes the parser throw.
        var packageNumber = int.Parse(path.Split('/')[0], CultureInfo.InvariantCulture);
        return new StreamResult(new MemoryStream(packages[packageNumber]));
    }

    private static byte[] CreatePackage(int packageNumber)
    {
        var package = new LocPackage();
        var bundle = new LocBundle();
        package.Bundles.Add("texts", bundle);
        bundle.Strings.Add("sale", new LocString { Value = package.AddStringData("{0} for {1}") });
        for (var i = 0; i < TextsInPackage; i++)
        {
            bundle.Strings.Add(CreateKey(packageNumber, i), new LocString { Value = package.AddStringData(Text) });
        }

        var stream = new MemoryStream();
        new StringBinarySerializer().Serialize(package, locale: null, stream, ExportVariant.Basic);
        // ToArray copies just the written bytes, so each reload can wrap them in a new stream that
        // starts at position zero.
        return stream.ToArray();
    }
}
