/*
 * Measures how long AudioMixer takes to fill a buffer while many looping sources play the same
 * clip, first at the original pitch and then at a changed one.
 */
using Nexo;

namespace Benchmarks;

internal sealed class SoundTopic : Topic
{
    private const int SourceCount = 32;

    public override string Name => $"sound: 10 ms of {SourceCount} sources";

    public override void Run(ResultTable table)
    {
        using var host = new HeadlessHost();

        // Contains 10 ms of both stereo channels.
        var buffer = new float[2 * AudioMixer.SampleRate / 100];

        // One second of quiet pseudo-random noise, with samples between -0.05 and 0.05.
        var noise = Enumerable.Range(0, AudioMixer.SampleRate).Select(static i => (i * 7919 % 2000 / 20000f) - 0.05f);
        var clip = AudioClip.FromSamples("noise", [.. noise]);
        var sources = Enumerable.Range(0, SourceCount).Select(static _ => SceneObject.Create("source").Add<AudioSource>()).ToList();
        foreach (var source in sources)
        {
            source.Clip = clip;
            // Each call of Fill asks for 10 ms, so a clip of one second would end after about 100
            // calls without looping.
            source.IsLooping = true;
            source.Play();
        }

        // The limit is a tenth of the time that the buffer plays.
        table.Measure("at the original pitch", () => AudioMixer.Fill(buffer), limit: 1);
        sources.ForEach(static source => source.Pitch = 1.1f);
        table.Measure("at a changed pitch", () => AudioMixer.Fill(buffer), limit: 1);
    }
}
